import { router, useIsFocused } from 'expo-router';
import { useEffect, useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { checkIsLoggedIn } from '@/core/api';
import type { Contact } from '@/model';
import { toast } from '@/platform/toast';
import { openChat } from '@/roles';
import { DISCOVER_ROLE_PAGE_PATH } from '../../add/useStartChat';
import type { RolePageStatus } from '../RoleLoadingPage';
import { tryTrackOpenFromWebDeepLink } from './openFromWeb';

/** The properties that analytics receives about a visit that began with a link on a website. */
interface WebLinkAnalyticsProperties {
  sourceUrl?: string;
  /** The id of the template or bot in the link. */
  linkId?: string;
  /**
   * The role whose page is open: its id, and its name as `title`. Undefined until the role is
   * loaded.
   */
  shownPage?: { id?: string; title?: string };
}

/**
 * A visit to a role's page. If `isFromWeb` is true, a link from outside the app has opened the
 * page.
 */
interface RoleWebLink {
  isFromWeb: boolean;
  /**
   * The role in the user's own list, if the user has already added the role. The link then opens
   * the chat instead of the role's page.
   */
  chatRole?: Contact;
  /**
   * Whether the user has pressed the chat button. This button opens the chat itself, so no redirect
   * is needed.
   */
  isChatRequested: boolean;
  status: RolePageStatus;
  unavailableToastId: string;
  /**
   * How the user came from a website to this page, for analytics. Undefined if this must not be
   * reported.
   */
  visit: WebLinkAnalyticsProperties | undefined;
}

/** Reports the visit to analytics. Returns false while the role's name or id is not known yet. */
function tryToTrackPageVisit(
  { linkId, shownPage, sourceUrl }: WebLinkAnalyticsProperties,
  chatRole?: Contact,
): boolean {
  const page =
    chatRole?.id && chatRole.name
      ? {
          surface: 'CHAT_DETAIL' as const,
          templateId: chatRole.templateId || linkId,
          pageId: chatRole.id,
          pageTitle: chatRole.name,
        }
      : {
          surface: 'DEFAULT_CHARACTER_DETAIL' as const,
          templateId: shownPage?.id,
          pageId: shownPage?.id,
          pageTitle: shownPage?.title,
        };
  return tryTrackOpenFromWebDeepLink({ ...page, sourceUrlParam: sourceUrl });
}

type WebLinkDestination =
  { kind: 'chat'; roleId: string } | { kind: 'tabs' } | { kind: 'rolePage' };

function getWebLinkDestination({
  chatRole,
  isChatRequested,
  status,
}: RoleWebLink): WebLinkDestination {
  // If the user has pressed the chat button, the button already opens the chat, so do not open it a
  // second time.
  if (chatRole?.id && !isChatRequested) return { kind: 'chat', roleId: chatRole.id };
  return { kind: status === 'unavailable' ? 'tabs' : 'rolePage' };
}

/**
 * Handles links from outside the app to a role's page, and reports such visits to analytics. If the
 * user already has the role, opens the chat. If the role is unavailable, opens the tabs. Otherwise,
 * the page stays open.
 */
export function useRedirectFromWebLink(link: RoleWebLink): void {
  const { t } = useTranslation();
  const isFocused = useIsFocused();
  const isReported = useRef(false);
  const hasLeft = useRef(false);

  function reportVisitOnce(): void {
    if (!link.visit || isReported.current) return;
    isReported.current = tryToTrackPageVisit(link.visit, link.chatRole);
  }

  function redirectOnce(): void {
    const destination = getWebLinkDestination(link);
    if (destination.kind === 'rolePage' || hasLeft.current) return;
    hasLeft.current = true;
    if (destination.kind === 'chat') {
      void openChat(destination.roleId, { from: DISCOVER_ROLE_PAGE_PATH, replacesScreen: true });
    } else {
      toast.error(t('暂无数据，请稍后重试'), { id: link.unavailableToastId });
      router.replace('/(tabs)');
    }
  }

  // Run this effect after each render, because the data in `link` may still be loading.
  useEffect(() => {
    // Do nothing before the sign-in, because the app shows the sign-in page. Also do nothing while
    // another screen covers this page, because `router.replace` would replace that screen.
    if (!link.isFromWeb || !isFocused || !checkIsLoggedIn()) return;
    // Report the visit first, because the redirect changes the current page in analytics.
    reportVisitOnce();
    redirectOnce();
  });
}
