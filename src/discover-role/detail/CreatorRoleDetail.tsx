/*
 * Shows a published role from the ids in the route, with a footer button that starts or continues
 * a chat. The loader gets the data, runs the hooks for tracking and web links, and hands the
 * result to `UserCreatedRolePage`. Two sources feed the page: the published role and the contact
 * in the user's own list. Either one is enough to draw it. The loader's hooks all run before its
 * early return, because React needs the same hook order on each render.
 */
import { useMemo } from 'react';
import { useTranslation } from 'react-i18next';
import { useRouteParams } from '@/core/routes';
import type { Contact } from '@/model';
import { profileFromContact, RoleProfilePreview } from '@/role-editor';
import { resolveBackgrounds } from '@/roles';
import { goBackOrToTabs, GradientButton } from '@/ui/kit';
import { contactFromBot } from '../add/contactFromBot';
import { useStartChat } from '../add/useStartChat';
import { profileFromBot } from './profiles';
import type { PublishedRole } from './publishedRole';
import { RoleHeaderButtons } from './RoleHeaderButtons';
import { RoleNotLoadedPage } from './RoleNotLoadedPage';
import { useOpenCreatorHome } from './useOpenCreatorHome';
import { useRolePageData } from './useRolePageData';
import { useRolePageTracking } from './useRolePageTracking';
import { useCopyPublishedChangesToOwnRole } from './useCopyPublishedChangesToOwnRole';
import { isOpenedFromWeb } from './web-link/openFromWeb';
import { useWebLinkVisit } from './web-link/useWebLinkVisit';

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
  const { publishedRole, chatRole, isFetching, retry } = useRolePageData(params);
  const isRoleKnown = publishedRole !== undefined || chatRole !== undefined;
  const bot = publishedRole?.bot;
  useCopyPublishedChangesToOwnRole(botId, publishedRole);

  const { startChat, createLoading, isAddingOrAdded } = useStartChat();
  // The bot's template id is known once the bot is loaded. With `botId` "b1" and a bot made from
  // "t1", `pageId` is "b1" at first and "t1" afterwards.
  const pageId = bot?.templateId || botId;
  useRolePageTracking({
    pageName: 'DEFAULT_CHARACTER_DETAIL',
    sourcePage: from === 'creator-home' ? 'CREATOR_DETAIL' : 'DISCOVER_CHARACTER_LIST',
    id: botId && pageId,
    title: bot?.nickname,
    chatRoleId: chatRole?.id,
  });
  // While the role is being fetched, `page` stays empty, because `pageId` and the title can still
  // change. `isUnavailable` needs both sources to be missing and the fetch to be over, so a slow
  // load does not count as unavailable.
  const visit = {
    sourceUrl: params.source_url,
    linkId: botId,
    page: isFetching || !botId ? {} : { id: pageId, title: bot?.nickname },
    chatRole,
    isUnavailable: !isRoleKnown && !isFetching,
    unavailableToastId: 'creator-detail-unavailable',
    isAddingOrAdded,
    shouldReport: true,
  };
  useWebLinkVisit(isFromWeb ? visit : undefined);

  if (!isRoleKnown) {
    return <RoleNotLoadedPage isLoading={isFetching} isFromWeb={isFromWeb} onRetry={retry} />;
  }
  const hasChatButton = isFromWeb || from === 'discover-role' || from === 'creator-home';
  // Without a bot id there is nothing to copy, so `startChat` gets just `chatRole`. `buildCopy`
  // leaves the choice of the copy's id to its caller.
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
  // The published data wins if both its bot and its role are there. Otherwise the profile comes
  // from the user's own contact, or is empty without one.
  const profile = useMemo(() => {
    if (bot && role) return profileFromBot(bot, role);
    return chatRole ? profileFromContact(chatRole) : {};
  }, [bot, role, chatRole]);
  // Depends on the two fields and not on `shownRole`, so a new role object with the same field
  // values does not rebuild the backgrounds.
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
