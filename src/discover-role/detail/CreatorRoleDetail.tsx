import { useMemo } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { useProfile } from '@/core/profile';
import { useRouteParams } from '@/core/routes';
import { profileFromContact, RoleProfilePreview, shareRole } from '@/role-editor';
import { isCreatorRoleOwner, isFirstReviewBlocked, resolveBackgrounds } from '@/roles';
import {
  EditGlass,
  goBackOrToTabs,
  GradientButton,
  RoleProfileChromeButton,
  ShareGlass,
} from '@/ui/kit';
import { contactFromBot } from '../add/contactFromBot';
import { useStartChat } from '../add/useStartChat';
import { profileFromBot } from './profiles';
import { RoleLoadingPage, RoleUnavailablePage } from './RoleLoadingPage';
import { useOpenCreatorHome } from './useOpenCreatorHome';
import { useOpenRoleEditor } from './useOpenRoleEditor';
import { useRolePageData, type RolePageData } from './useRolePageData';
import { useRolePageTracking } from './useRolePageTracking';
import { useCopyPublishedChangesToOwnRole } from './useCopyPublishedChangesToOwnRole';
import { isOpenedFromWeb } from './web-link/openFromWeb';
import { useRedirectFromWebLink } from './web-link/useRedirectFromWebLink';

interface UserCreatedRolePageParams {
  botId: string;
  templateId: string;
  from: string;
  creatorId: string;
  source_url: string;
}

/** The page of a published role. */
export function CreatorRoleDetail() {
  const params = useRouteParams<UserCreatedRolePageParams>();
  // The key resets the page when a link opens another role.
  return <UserCreatedRolePageLoader key={params.botId} params={params} />;
}

function UserCreatedRolePageLoader({ params }: { params: Partial<UserCreatedRolePageParams> }) {
  const { t } = useTranslation();
  const { botId, from = '' } = params;
  const isFromWeb = isOpenedFromWeb(params);
  const { status, isFetching, refetch, ...records } = useRolePageData(params);
  const { publishedRole, chatRole, ownRole, mode } = records;
  const bot = publishedRole?.bot;
  useCopyPublishedChangesToOwnRole(ownRole, publishedRole, mode);

  const { startChat, createLoading, isAddingOrAdded } = useStartChat();
  const pageId = bot?.templateId || botId;
  useRolePageTracking({
    pageName: 'DEFAULT_CHARACTER_DETAIL',
    sourcePage: from === 'creator-home' ? 'CREATOR_DETAIL' : 'DISCOVER_CHARACTER_LIST',
    id: botId && pageId,
    title: bot?.nickname,
    chatRoleId: chatRole?.id,
  });
  useRedirectFromWebLink({
    isFromWeb,
    chatRole,
    isChatRequested: isAddingOrAdded,
    status,
    unavailableToastId: 'creator-detail-unavailable',
    visit: {
      sourceUrl: params.source_url,
      linkId: botId,
      shownPage: isFetching || !botId ? undefined : { id: pageId, title: bot?.nickname },
    },
  });

  if (status === 'loading') return <RoleLoadingPage text={t('加载中...')} />;
  if (status === 'unavailable') {
    // If the user came from a link on a website, `useRedirectFromWebLink` is about to open another
    // page. So show the loading page until then, not an error.
    return isFromWeb ? <RoleLoadingPage /> : <RoleUnavailablePage onRetry={() => void refetch()} />;
  }
  const hasChatButton = isFromWeb || from === 'discover-role' || from === 'creator-home';
  return (
    <UserCreatedRolePage
      params={params}
      records={records}
      footer={
        hasChatButton ? (
          <GradientButton
            text={t(chatRole ? '继续聊天' : '去聊天')}
            isBusy={createLoading}
            onPress={() =>
              void startChat({
                chatRole,
                buildContact: (id) => bot && contactFromBot(bot, id),
              })
            }
          />
        ) : undefined
      }
    />
  );
}

interface UserCreatedRolePageProps {
  params: Partial<UserCreatedRolePageParams>;
  records: RolePageData;
  footer: React.ReactNode;
}

function UserCreatedRolePage({ params, records, footer }: UserCreatedRolePageProps) {
  const { publishedRole, roleFromRoute, chatRole } = records;
  const { bot, role } = publishedRole ?? {};
  const shownRole = role ?? roleFromRoute;
  const profile = useMemo(() => {
    if (bot && role) return profileFromBot(bot, role);
    return roleFromRoute ? profileFromContact(roleFromRoute) : {};
  }, [bot, role, roleFromRoute]);
  const backgrounds = useMemo(
    () => resolveBackgrounds({ backgrounds: shownRole?.backgrounds, avatar: shownRole?.avatar }),
    [shownRole?.backgrounds, shownRole?.avatar],
  );
  const openCreatorHome = useOpenCreatorHome({
    botId: params.botId,
    bot,
    creatorName: profile.creatorName,
    chatRole,
    cameFromHome: params.from === 'creator-home',
    homeCreatorId: params.creatorId,
  });

  return (
    <RoleProfilePreview
      backgrounds={backgrounds}
      profile={profile}
      onClose={goBackOrToTabs}
      onCreatorPress={openCreatorHome}
      headerRight={<RoleHeaderButtons botId={params.botId} records={records} />}
      footer={footer}
    />
  );
}

interface RoleHeaderButtonsProps {
  botId?: string;
  records: RolePageData;
}

/** The buttons to share the role and, for its creator, to edit it. */
function RoleHeaderButtons({ botId, records }: RoleHeaderButtonsProps) {
  const { t } = useTranslation();
  const { publishedRole, roleFromRoute, chatRole, mode } = records;
  const { bot, role } = publishedRole ?? {};
  const { id: userUid } = useProfile().profile;
  const isOwner = isCreatorRoleOwner({ creatorUid: bot?.creatorUid, userUid });
  const canShare = !isOwner || (mode === 'professional' && !isFirstReviewBlocked(role));
  const edit = useOpenRoleEditor({ botId, roleFromRoute, publishedRole });
  const share = () =>
    void shareRole(botId, t, {
      templateId: bot?.templateId || (botId ?? ''),
      characterName: bot?.nickname || (roleFromRoute?.name ?? ''),
      roleId: chatRole?.serverId || chatRole?.id,
    });

  return (
    <View className="flex-row gap-2">
      {isOwner ? (
        <RoleProfileChromeButton accessibilityLabel={t('编辑')} onPress={edit}>
          <EditGlass size={40} />
        </RoleProfileChromeButton>
      ) : null}
      {canShare ? (
        <RoleProfileChromeButton accessibilityLabel={t('分享')} onPress={share}>
          <ShareGlass size={40} />
        </RoleProfileChromeButton>
      ) : null}
    </View>
  );
}
