import { useMemo } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { useProfile } from '@/core/profile';
import { useRouteParams } from '@/core/routes';
import type { Contact } from '@/model';
import { profileFromContact, RoleProfilePreview, shareRole } from '@/role-editor';
import {
  isCreatorRoleOwner,
  isFirstReviewBlocked,
  resolveBackgrounds,
  toEditorMode,
} from '@/roles';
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
import type { PublishedRole } from './publishedRole';
import { RoleLoadingPage, RoleUnavailablePage } from './RoleLoadingPage';
import { useOpenCreatorHome } from './useOpenCreatorHome';
import { useOpenRoleEditor } from './useOpenRoleEditor';
import { useRolePageData } from './useRolePageData';
import { useRolePageTracking } from './useRolePageTracking';
import { useCopyPublishedChangesToOwnRole } from './useCopyPublishedChangesToOwnRole';
import { isOpenedFromWeb } from './web-link/openFromWeb';
import { useRedirectFromWebLink } from './web-link/useRedirectFromWebLink';
import { useTrackWebVisit } from './web-link/useTrackWebVisit';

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
  const { status, publishedRole, chatRole, isFetching, retry } = useRolePageData(params);
  const bot = publishedRole?.bot;
  useCopyPublishedChangesToOwnRole(botId, publishedRole);

  const { startChat, createLoading, isAddingOrAdded } = useStartChat();
  const pageId = bot?.templateId || botId;
  useRolePageTracking({
    pageName: 'DEFAULT_CHARACTER_DETAIL',
    sourcePage: from === 'creator-home' ? 'CREATOR_DETAIL' : 'DISCOVER_CHARACTER_LIST',
    id: botId && pageId,
    title: bot?.nickname,
    chatRoleId: chatRole?.id,
  });
  const visit = {
    sourceUrl: params.source_url,
    linkId: botId,
    chatRole,
    page: isFetching || !botId ? undefined : { id: pageId, title: bot?.nickname },
  };
  useTrackWebVisit(isFromWeb ? visit : undefined);
  useRedirectFromWebLink({
    isFromWeb,
    isAddingOrAdded,
    chatRoleId: chatRole?.id,
    status,
    unavailableToastId: 'creator-detail-unavailable',
  });

  if (status === 'loading') return <RoleLoadingPage text={t('加载中...')} />;
  if (status === 'unavailable') {
    // If the user came from a link on a website, `useRedirectFromWebLink` is about to open another
    // page. So show the loading page until then, not an error.
    return isFromWeb ? <RoleLoadingPage /> : <RoleUnavailablePage onRetry={retry} />;
  }
  const hasChatButton = isFromWeb || from === 'discover-role' || from === 'creator-home';
  const source = bot?.id
    ? { id: bot.id, buildCopy: (copyId: string) => contactFromBot(bot, copyId) }
    : undefined;
  return (
    <UserCreatedRolePage
      params={params}
      publishedRole={publishedRole}
      chatRole={chatRole}
      footer={
        hasChatButton ? (
          <GradientButton
            text={t(chatRole ? '继续聊天' : '去聊天')}
            isBusy={createLoading}
            onPress={() => startChat({ chatRole, source })}
          />
        ) : undefined
      }
    />
  );
}

interface UserCreatedRolePageProps {
  params: Partial<UserCreatedRolePageParams>;
  publishedRole?: PublishedRole;
  /** The role in the user's own list. Shown if the published role is not loaded. */
  chatRole?: Contact;
  footer: React.ReactNode;
}

function UserCreatedRolePage({
  params,
  publishedRole,
  chatRole,
  footer,
}: UserCreatedRolePageProps) {
  const { bot, role } = publishedRole ?? {};
  const shownRole = role ?? chatRole;
  const profile = useMemo(() => {
    if (bot && role) return profileFromBot(bot, role);
    return chatRole ? profileFromContact(chatRole) : {};
  }, [bot, role, chatRole]);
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
      headerRight={
        <RoleHeaderButtons botId={params.botId} publishedRole={publishedRole} chatRole={chatRole} />
      }
      footer={footer}
    />
  );
}

interface RoleHeaderButtonsProps {
  botId?: string;
  publishedRole?: PublishedRole;
  chatRole?: Contact;
}

/** The buttons to share the role and, for its creator, to edit it. */
function RoleHeaderButtons({ botId, publishedRole, chatRole }: RoleHeaderButtonsProps) {
  const { t } = useTranslation();
  const { bot, role } = publishedRole ?? {};
  const { id: userUid } = useProfile().profile;
  const isOwner = isCreatorRoleOwner({ creatorUid: bot?.creatorUid, userUid });
  const mode = toEditorMode({ remoteMode: role?.creationMode });
  const canShare = !isOwner || (mode === 'professional' && !isFirstReviewBlocked(role));
  const edit = useOpenRoleEditor({ botId, publishedRole });
  const share = () =>
    void shareRole(botId, t, {
      templateId: bot?.templateId || (botId ?? ''),
      characterName: bot?.nickname || (chatRole?.name ?? ''),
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
