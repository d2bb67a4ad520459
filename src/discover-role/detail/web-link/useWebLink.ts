import { router, useIsFocused } from 'expo-router';
import { useEffect, useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { checkIsLoggedIn } from '@/core/api';
import type { Contact } from '@/model';
import { toast } from '@/platform/toast';
import { openChat } from '@/roles';
import { FROM_ROLE_PAGE } from '../../add/useStartChat';
import { tryTrackOpenFromWebDeepLink } from './openFromWeb';

interface RoleWebLink {
  isFromWeb: boolean;
  sourceUrl?: string;
  /** The id in the link, which belongs to a template or a bot. */
  linkedId?: string;
  /** The user's own copy of the role. */
  linkedRole?: Contact;
  /** The role on the page. The fields are undefined until the role is loaded. */
  page?: { id?: string; title?: string };
  isReportSkipped?: boolean;
  /** Whether the user has pressed the button that opens the chat. */
  isChatRequested: boolean;
  /** Whether loading has ended, but there is no role to show. */
  isUnavailable: boolean;
  unavailableToastId: string;
}

/** Reports the visit to analytics. Returns false while the role's name or id is not known yet. */
function tryToReportVisit({ linkedRole, page, linkedId, sourceUrl }: RoleWebLink): boolean {
  if (linkedRole?.id && linkedRole.name) {
    return tryTrackOpenFromWebDeepLink({
      surface: 'CHAT_DETAIL',
      templateId: linkedRole.templateId || linkedId,
      pageId: linkedRole.id,
      pageTitle: linkedRole.name,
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
 * Returns which page replaces the role's page after a press on a link outside the app. Returns
 * `undefined` if the role's page stays open.
 */
function findWebLinkRedirect({ linkedRole, isChatRequested, isUnavailable }: RoleWebLink) {
  if (linkedRole && !isChatRequested) return { kind: 'chat', id: linkedRole.id } as const;
  return isUnavailable ? ({ kind: 'tabs' } as const) : undefined;
}

/**
 * Handles a role's page that was opened by a link from outside the app:
 * - If the user already has the role, opens the chat instead of the page.
 * - If the role does not exist, shows a toast and opens the tabs instead of the page.
 * - In all other cases, the page stays open.
 *
 * Reports the visit to analytics, unless the role does not exist.
 */
export function useWebLink(link: RoleWebLink): void {
  const { t } = useTranslation();
  const isFocused = useIsFocused();
  // These refs prevent a second report of the visit, and a second replacement of the page.
  const isReported = useRef(false);
  const isReplaced = useRef(false);

  // No dependency array, because each render may provide the values that were missing for the
  // report.
  useEffect(() => {
    // Do nothing before the sign-in, because the app then shows the sign-in page. Do nothing while
    // another screen is above this page, because `router.replace` would replace that screen.
    if (!link.isFromWeb || !isFocused || !checkIsLoggedIn()) return;

    const canReport = !isReported.current && !link.isReportSkipped;
    if (canReport) isReported.current = tryToReportVisit(link);

    const redirect = findWebLinkRedirect(link);
    if (!redirect || isReplaced.current) return;
    isReplaced.current = true;
    if (redirect.kind === 'chat') {
      void openChat(redirect.id, { from: FROM_ROLE_PAGE, replacesScreen: true });
    } else {
      toast.error(t('暂无数据，请稍后重试'), { id: link.unavailableToastId });
      router.replace('/(tabs)');
    }
  });
}
