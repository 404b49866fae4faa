#include "start/CompositionRoot.h"

#include "animation/AnimationRepository.h"
#include "animation/library/AnimationEntityDatabase.h"
#include "animation/library/ClipProviders.h"
#include "app/ErrorLogger.h"
#include "app/GameConstants.h"
#include "app/Launch.h"
#include "app/Localization.h"
#include "app/TotallyRandomNumbers.h"
#include "app/account/LoginManager.h"
#include "app/account/Statistics.h"
#include "app/account/UserLevelProvider.h"
#include "app/account/UserManager.h"
#include "app/reminders/PushNotificationsManager.h"
#include "app/settings/PublisherPages.h"
#include "app/settings/SettingsManager.h"
#include "boosters/BoosterManager.h"
#include "club/LeagueManager.h"
#include "club/LookManagers.h"
#include "club/PlayerLevelProvider.h"
#include "club/PlayerManager.h"
#include "club/TeamManager.h"
#include "comeback/LoginRewardManager.h"
#include "comeback/calendar/RewardCalendarManager.h"
#include "comeback/news/NewsManager.h"
#include "comeback/rating/RatingManager.h"
#include "core/CoroutineStarter.h"
#include "core/Initializer.h"
#include "core/Updater.h"
#include "economy/PaymentManager.h"
#include "economy/PremiumPaymentManager.h"
#include "economy/ShopManager.h"
#include "economy/SpecialOffersManager.h"
#include "feedback/diary/Systemlog.h"
#include "feedback/popups/PopupManager.h"
#include "feedback/sound/SoundManager.h"
#include "feedback/sound/SoundRepository.h"
#include "friends/FriendsManager.h"
#include "guidance/cutscenes/CutsceneManager.h"
#include "guidance/dialogues/DialogueManager.h"
#include "guidance/tips/TipManager.h"
#include "match_flow/GameManager.h"
#include "match_flow/MatchManager.h"
#include "match_flow/replays/ReplayManager.h"
#include "match_flow/result/GameRewardManager.h"
#include "match_flow/result/RematchManager.h"
#include "match_flow/search/MatchSearch.h"
#include "model/friends/FriendsSwitch.h"
#include "net/BatchManager.h"
#include "net/Changes.h"
#include "net/TemplateManager.h"
#include "net/UtilService.h"
#include "online/RelayClient.h"
#include "online/RelayConnectionManager.h"
#include "online/RelayEventManager.h"
#include "park/InstanceManager.h"
#include "park/ParkManager.h"
#include "park/ParkSimulator.h"
#include "park/entities/FactoryManager.h"
#include "park/office/EmployeeManager.h"
#include "park/office/IncomeProvider.h"
#include "park/visitors/VisitorManager.h"
#include "park_view/LevelLoader.h"
#include "products/ConsumablesManager.h"
#include "products/CraftingManagers.h"
#include "products/WarehouseManager.h"
#include "publisher/AttributionManager.h"
#include "resources/DBCache.h"
#include "resources/GameObjectPool.h"
#include "resources/ManifestLoader.h"
#include "resources/PrefabRepository.h"
#include "resources/TextureRepository.h"
#include "resources/packages/ResourcePackageManager.h"
#include "tasks/TaskManager.h"
#include "tasks/achievements/AchievementManager.h"
#include "tasks/achievements/LocalGamesPlatform.h"
#include "tasks/achievements/MobilePlatformManager.h"
#include "triggers/TriggerManager.h"
#include "triggers/UnlockManager.h"
#include "ui/Navigator.h"
#include "ui/UIManager.h"
#include "ui/drag/DragDropManager.h"
#include "world/InputManager.h"

namespace start {
namespace {

template <class T>
T& ComponentOf(const engine::Object& bootstrap)
{
    return *engine::Handle<T>(bootstrap.Get<T>()); // throws when the scene has none
}

void RegisterComponents(core::ServiceManager& services, const engine::Object& bootstrap)
{
    services.RegisterInstance(ComponentOf<net::IWebMessageQueue>(bootstrap), "WebMessageQueue");
    services.RegisterInstance(ComponentOf<core::ICoroutineStarter>(bootstrap));
    services.RegisterInstance(ComponentOf<resources::DBCache>(bootstrap));
    services.RegisterInstance(ComponentOf<net::ITemplateCache>(bootstrap));
    // Scenes of tools and tests may do without windows.
    if (auto* const navigator = bootstrap.Parent()->GetBelow<ui::INavigator>(engine::Inactive::Include))
        services.RegisterInstance(*navigator);
    if (auto* const drags = bootstrap.Parent()->GetBelow<ui::DragDropManager>(engine::Inactive::Include))
        services.RegisterInstance(*drags);
    if (auto* const popups = bootstrap.Parent()->GetBelow<feedback::PopupManager>(engine::Inactive::Include))
        services.RegisterInstance(*popups);
    if (auto* const cutscenes =
            bootstrap.Parent()->GetBelow<guidance::ICutsceneManager>(engine::Inactive::Include))
        services.RegisterInstance(*cutscenes);
    if (auto* const levels = bootstrap.Parent()->GetBelow<park_view::ILevelLoader>(engine::Inactive::Include))
        services.RegisterInstance(*levels);
}

}

void ConfigureServiceLocator(core::ServiceManager& services, const engine::Object& bootstrap)
{
    RegisterComponents(services, bootstrap);
    services.RegisterSingleton(app::Launch::Current.MakeTransport);

    services.RegisterSingleton(core::MakeApplicationInitializer);
    services.RegisterSingleton(core::MakeApplicationUpdater);
    services.RegisterSingleton(park::MakeInstanceManager);
    services.RegisterSingleton(net::MakeService<net::BatchService>);
    services.RegisterSingleton(net::MakeBatchManager);
    services.RegisterSingleton(net::MakeService<net::TemplateService>);
    services.RegisterSingleton(net::MakeTemplateManager);
    services.RegisterSingleton(net::MakeChanges);
    services.RegisterSingleton(net::MakeRemoteServices);
    services.RegisterPerRequest(net::MakeService<net::UtilService>);
    services.RegisterSingleton(core::MakeMessageBus);
    services.RegisterSingleton(app::MakeGameConstants);
    services.RegisterSingleton(resources::MakeResourceManager);
    services.RegisterSingleton(resources::MakeManifestLoader);
    services.RegisterSingleton(resources::MakeXmlGraphSerializerFactory);
    services.RegisterSingleton(resources::MakeTextureRepository);
    services.RegisterSingleton(feedback::MakeSoundRepository);
    services.RegisterSingleton(resources::MakePrefabRepository);
    services.RegisterSingleton(app::MakeLoginManager);
    services.RegisterSingleton(app::MakeUserManager);
    services.RegisterSingleton(app::MakeUserLevelProvider);
    services.RegisterSingleton(net::MakeService<app::UserService>);
    services.RegisterSingleton(net::MakeService<park::ParkService>);
    services.RegisterSingleton(economy::MakePaymentManager);
    services.RegisterSingleton(economy::MakePremiumPaymentManager);
    services.RegisterSingleton(economy::MakeSpecialOffersManager);
    services.RegisterSingleton(world::MakeInputManager);
    services.RegisterSingleton(comeback::MakeBackendNotificationManager);
    services.RegisterSingleton(comeback::MakeNewsManager);
    services.RegisterSingleton(park::MakeParkSimulator);
    services.RegisterSingleton(guidance::MakeDialogueManager);
    services.RegisterSingleton(app::MakeStatistics);
    services.RegisterSingleton(park::MakeFactoryManager);
    services.RegisterSingleton(tasks::MakeAchievementManager);
    services.RegisterSingleton(tasks::MakeLocalGamesPlatform);
    services.RegisterSingleton(tasks::MakePlatformGamesManager);
    services.RegisterSingleton(feedback::MakeSoundManager);
    services.RegisterSingleton(feedback::MakeMusicManager);
    services.RegisterSingleton(app::MakeSettingsManager);
    services.RegisterSingleton(guidance::MakeTipManager);
    services.RegisterSingleton(animation::MakeAnimationRepository);
    services.RegisterSingleton(app::MakeErrorLogger);
    services.RegisterSingleton(net::MakeService<app::ErrorLoggerService>);
    services.RegisterSingleton(products::MakeWarehouseManager);
    services.RegisterSingleton(triggers::MakeTriggerManager);
    services.RegisterSingleton(products::MakeProductConverterManager);
    services.RegisterSingleton(products::MakeConsumablesManager);
    services.RegisterSingleton(products::MakeCraftingManager);
    services.RegisterSingleton(resources::MakeGameObjectPool);
    services.RegisterSingleton(economy::MakeShopManager);
    services.RegisterSingleton(resources::MakeResourcePackageManager);
    services.RegisterSingleton(animation::MakeAnimationEntityDatabase);
    services.RegisterSingleton(animation::MakeAnimationResourceProvider);
    services.RegisterSingleton(tasks::MakeTaskManager);
    services.RegisterSingleton(app::MakeLocalization);
    services.RegisterSingleton(app::MakeTotallyRandomNumbers);
    services.RegisterSingleton(triggers::MakeUnlockManager);
    services.RegisterSingleton(comeback::MakeRewardCalendarManager);
    services.RegisterSingleton(boosters::MakeBoosterManager);
    services.RegisterSingleton(feedback::MakeSystemlog);
    services.RegisterSingleton(app::MakePublisherPages);
    services.RegisterSingleton(comeback::MakeRatingManager);
    services.RegisterSingleton(publisher::MakeLoggingAttributionService);
    services.RegisterSingleton(publisher::MakeAttributionManager);
    services.RegisterSingleton(ui::MakeUIManager);
    services.RegisterSingleton(app::MakePushNotificationsManager);
    services.RegisterSingleton(match_flow::MakeGameManager);
    services.RegisterSingleton(match_flow::MakeGameRewardManager);
    services.RegisterSingleton(net::MakeService<match_flow::GameService>);
    services.RegisterSingleton(match_flow::MakeReplayManager);
    services.RegisterSingleton(net::MakeService<match_flow::ReplayService>);
    services.RegisterSingleton(club::MakeTeamManager);
    services.RegisterSingleton(club::MakePlayerManager);
    services.RegisterSingleton(club::MakePlayerLevelProvider);
    services.RegisterSingleton(online::MakeRelayClient);
    services.RegisterSingleton(online::MakeRelayConnectionManager);
    services.RegisterAlias<net::IServerRegion, online::IRelayConnectionManager>();
    services.RegisterSingleton(online::MakeRelayEventManager);
    services.RegisterSingleton(match_flow::MakeMatchSearch);
    services.RegisterSingleton(match_flow::MakeRematchManager);
    services.RegisterSingleton(match_flow::MakeMatchManager);
    services.RegisterSingleton(park::MakeIncomeManager);
    services.RegisterSingleton(club::MakeLeagueManager);
    services.RegisterSingleton(club::MakeColourManager);
    services.RegisterSingleton(club::MakeEmblemManager);
    services.RegisterSingleton(club::MakeAvatarManager);
    services.RegisterAlias<guidance::ITutorialHandActivityProvider, guidance::ITipManager>();
    services.RegisterSingleton(comeback::MakeLoginRewardManager);
    services.RegisterSingleton(park::MakeEmployeeManager);
    services.RegisterSingleton(park::MakeVisitorManager);
    if (friends::IsSwitchedOn) {
        services.RegisterSingleton(net::MakeService<friends::FriendsService>);
        services.RegisterSingleton(feedback::MakePopupPreviewManager);
        services.RegisterSingleton(friends::MakeFriendsManager);
    }
}

// The first services to be built, which their order depends on.
void RegisterManifestLoaders(core::ServiceManager& services)
{
    const auto manifests = services.GetService<resources::IManifestLoader>();
    manifests->AddLoader("resources", *services.GetService<resources::IResourceManager>());
    manifests->AddLoader("gameobjects", *services.GetService<park::IFactoryManager>());
    manifests->AddLoader("animations", *services.GetService<animation::AnimationRepository>());
    manifests->AddLoader("avatars", *services.GetService<club::IAvatarManager>());
}

}
