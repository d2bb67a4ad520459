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
  /** The id of the template or bot in the link. */
  linkedId?: string;
  /** The user's own copy of the role. */
  linkedRole?: Contact;
  /** The role on the page, after it was loaded. */
  page?: { id?: string; title?: string };
  isReportSkipped?: boolean;
  /** Whether the user has pressed the button for the chat on this page. */
  isChatRequested: boolean;
  /** Whether loading has ended without a role to show. */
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

/** Where a link from outside the app leads, if not to the role's page. */
function findWebLinkRedirect({ linkedRole, isChatRequested, isUnavailable }: RoleWebLink) {
  if (linkedRole && !isChatRequested) return { kind: 'chat', id: linkedRole.id } as const;
  return isUnavailable ? ({ kind: 'tabs' } as const) : undefined;
}

/**
 * Handles a role's page that was opened by a link from outside the app:
 * - If the user already has the role, replaces the page by its chat.
 * - If the role does not exist, shows a toast and replaces the page by the tabs.
 * - Otherwise the page stays.
 *
 * Reports the visit in the first and the last case.
 */
export function useWebLink(link: RoleWebLink): void {
  const { t } = useTranslation();
  const isFocused = useIsFocused();
  // The visit is reported once, and the page is replaced once.
  const isReported = useRef(false);
  const isReplaced = useRef(false);

  // Without dependencies, because any change of `link` may complete the required values.
  useEffect(() => {
    // Before the sign-in, the app shows the sign-in page. If another screen is above this page,
    // `router.replace` would replace that screen.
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
