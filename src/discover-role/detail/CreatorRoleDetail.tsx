import { useMemo } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { useProfile } from '@/core/profile';
import { useRouteParams } from '@/core/routes';
import { contactsAtom, useAtomValue } from '@/core/state';
import type { Contact } from '@/model';
import { profileFromContact, RoleProfilePreview, shareRole } from '@/role-editor';
import {
  isCreatorRoleOwner,
  isFirstReviewBlocked,
  resolveBackgrounds,
  toEditorMode,
  type EditorMode,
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
import { findContactByBotId, findContactByRouteIds, findContactToChatWith } from './findUserRole';
import { LoadingPage, RoleNotFoundPage } from './LoadingPage';
import { useOpenCreatorHome } from './useOpenCreatorHome';
import { useCreatorRole, type CreatorRole } from './useCreatorRole';
import { useEditRole } from './useEditRole';
import { useSyncOwnRole } from './useSyncOwnRole';
import { useRolePageTracking } from './useRolePageTracking';
import { isOpenedFromWeb } from './web-link/openFromWeb';
import { useWebLink } from './web-link/useWebLink';

interface CreatorRoleParams {
  botId: string;
  templateId: string;
  from: string;
  creatorId: string;
  source_url: string;
}

/** The page of a published role. The key resets the page when a link opens another role. */
export function CreatorRoleDetail() {
  return <CreatorRolePageLoader key={useRouteParams<CreatorRoleParams>().botId} />;
}

function CreatorRolePageLoader() {
  const { t } = useTranslation();
  const params = useRouteParams<CreatorRoleParams>();
  const { botId, from = '' } = params;
  const isFromWeb = isOpenedFromWeb(params);

  // `creatorRole` is the published role from the server. The other records come from the user's own
  // list of roles:
  // - `routeMatch` matches the ids in the route. It is known before the published role is loaded.
  // - `ownRole` is the published role itself, if the user is its creator.
  // - `linkedRole` is the role whose chat the button opens, usually a copy of the published role.
  const contacts = useAtomValue(contactsAtom);
  const routeMatch = findContactByRouteIds(contacts, params);
  const ownRole = findContactByBotId(contacts, botId);
  const { creatorRole, isFetching, refetch } = useCreatorRole(botId, routeMatch);
  const bot = creatorRole?.bot;
  const linkedRole = findContactToChatWith(contacts, params, bot);
  const mode = toEditorMode({ remoteMode: creatorRole?.role.creationMode });
  useSyncOwnRole(ownRole, creatorRole, mode);

  const { startChat, createLoading, hasRequestedChat } = useStartChat();
  const pageId = bot?.templateId || botId;
  useRolePageTracking({
    pageName: 'DEFAULT_CHARACTER_DETAIL',
    sourcePage: from === 'creator-home' ? 'CREATOR_DETAIL' : 'DISCOVER_CHARACTER_LIST',
    id: botId && pageId,
    title: bot?.nickname,
    linkedId: linkedRole?.id,
  });
  const isRoleMissing = !bot && !routeMatch;
  useWebLink({
    isFromWeb,
    sourceUrl: params.source_url,
    linkedId: botId,
    linkedRole: linkedRole,
    page: isFetching || !botId ? undefined : { id: pageId, title: bot?.nickname },
    isChatRequested: hasRequestedChat,
    isUnavailable: !isFetching && isRoleMissing,
    unavailableToastId: 'creator-detail-unavailable',
  });

  if (isRoleMissing && isFetching) return <LoadingPage text={t('加载中...')} />;
  if (isRoleMissing)
    return isFromWeb ? <LoadingPage /> : <RoleNotFoundPage onRetry={() => void refetch()} />;
  return (
    <CreatorRolePage
      params={params}
      creatorRole={creatorRole}
      routeMatch={routeMatch}
      linkedRole={linkedRole}
      mode={mode}
      footer={
        isFromWeb || from === 'discover-role' || from === 'creator-home' ? (
          <GradientButton
            text={t(linkedRole ? '继续聊天' : '去聊天')}
            isBusy={createLoading}
            onPress={() =>
              void startChat({
                linkedRole: linkedRole,
                buildContact: (id) => bot && contactFromBot(bot, id),
              })
            }
          />
        ) : undefined
      }
    />
  );
}

/**
 * `routeMatch` is the user's role that matches the route's parameters. `linkedRole` is the user's
 * role whose chat opens when the button is pressed.
 */
interface RolePageProps {
  params: Partial<CreatorRoleParams>;
  creatorRole?: CreatorRole;
  routeMatch?: Contact;
  linkedRole?: Contact;
  mode: EditorMode;
  footer: React.ReactNode;
}

function CreatorRolePage({
  params,
  creatorRole,
  routeMatch,
  linkedRole,
  mode,
  footer,
}: RolePageProps) {
  const { t } = useTranslation();
  const { botId } = params;
  const { bot, role } = creatorRole ?? {};
  const shownRole = role ?? routeMatch;
  const profile = useMemo(() => {
    if (bot && role) return profileFromBot(bot, role);
    return routeMatch ? profileFromContact(routeMatch) : {};
  }, [bot, role, routeMatch]);
  const backgrounds = useMemo(
    () => resolveBackgrounds({ backgrounds: shownRole?.backgrounds, avatar: shownRole?.avatar }),
    [shownRole?.backgrounds, shownRole?.avatar],
  );

  const { id: userUid } = useProfile().profile;
  const isOwner = isCreatorRoleOwner({ creatorUid: bot?.creatorUid, userUid });
  const canShare = !isOwner || (mode === 'professional' && !isFirstReviewBlocked(role));
  const edit = useEditRole({ botId, routeMatch, creatorRole });
  const openCreatorHome = useOpenCreatorHome({
    botId,
    bot,
    creatorName: profile.creatorName,
    linkedRole: linkedRole,
    cameFromHome: params.from === 'creator-home',
    homeCreatorId: params.creatorId,
  });
  const share = () =>
    void shareRole(botId, t, {
      templateId: bot?.templateId || (botId ?? ''),
      characterName: bot?.nickname || (routeMatch?.name ?? ''),
      roleId: linkedRole?.serverId || linkedRole?.id,
    });

  return (
    <RoleProfilePreview
      backgrounds={backgrounds}
      profile={profile}
      onClose={goBackOrToTabs}
      onCreatorPress={openCreatorHome}
      headerRight={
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
      }
      footer={footer}
    />
  );
}
