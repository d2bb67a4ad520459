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

/** What analytics receives about a visit that began with a link on a website. */
interface WebVisitDetails {
  sourceUrl?: string;
  /** The id of the template or published role in the link. */
  linkId?: string;
  /**
   * The id of the shown role, and its name as `title`. Values may be missing until the role is
   * loaded.
   */
  page?: { id?: string; title?: string };
}

interface WebLinkOptions {
  /** Whether a link from outside the app has opened the page. If not, the hook does nothing. */
  isFromWeb: boolean;
  status: RolePageStatus;
  unavailableToastId: string;
  /**
   * The role in the user's own list. If set, the hook opens the role's chat. Leave this undefined
   * if the user adds the role with the page's chat button, which also opens the chat. Otherwise,
   * the chat would open twice.
   */
  addedRole?: Contact;
  /** Undefined if the visit must not be reported to analytics. */
  visit?: WebVisitDetails;
}

/** Reports the visit to analytics. Returns false while the role's name or id is not known yet. */
function tryToTrackVisit({ sourceUrl, linkId, page }: WebVisitDetails, addedRole?: Contact) {
  if (addedRole?.name) {
    return tryTrackOpenFromWebDeepLink({
      surface: 'CHAT_DETAIL',
      templateId: addedRole.templateId || linkId,
      pageId: addedRole.id,
      pageTitle: addedRole.name,
      sourceUrlParam: sourceUrl,
    });
  }
  return tryTrackOpenFromWebDeepLink({
    surface: 'DEFAULT_CHARACTER_DETAIL',
    templateId: page?.id,
    pageId: page?.id,
    pageTitle: page?.title,
    sourceUrlParam: sourceUrl,
  });
}

/**
 * Handles links from outside the app to a role's page. If the user already has the role, replaces
 * the page with the chat. If the role is unavailable, replaces the page with the tabs. Also reports
 * the visit to analytics.
 */
export function useRedirectFromWebLink({
  isFromWeb,
  status,
  unavailableToastId,
  addedRole,
  visit,
}: WebLinkOptions): void {
  const { t } = useTranslation();
  const isFocused = useIsFocused();
  const isReported = useRef(false);
  const hasLeft = useRef(false);

  // Check after each render whether to redirect, because the redirect depends on data that loads
  // separately: the role of the page, and the list of the user's own roles.
  useEffect(() => {
    // Do nothing before the sign-in, because the app shows the sign-in page. Also do nothing while
    // another screen covers this page, because `router.replace` would replace that screen.
    if (!isFromWeb || hasLeft.current || !isFocused || !checkIsLoggedIn()) return;

    // Report the visit first, because the redirect changes the current page in analytics.
    if (visit && !isReported.current) isReported.current = tryToTrackVisit(visit, addedRole);

    if (addedRole) {
      hasLeft.current = true;
      void openChat(addedRole.id, { from: DISCOVER_ROLE_PAGE_PATH, replacesScreen: true });
    } else if (status === 'unavailable') {
      hasLeft.current = true;
      toast.error(t('暂无数据，请稍后重试'), { id: unavailableToastId });
      router.replace('/(tabs)');
    }
  });
}
