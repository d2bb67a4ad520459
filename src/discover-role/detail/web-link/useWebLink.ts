import { router, useIsFocused } from 'expo-router';
import { useEffect, useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { checkIsLoggedIn } from '@/core/api';
import type { Contact } from '@/model';
import { toast } from '@/platform/toast';
import { openChat } from '@/roles';
import { FROM_ROLE_PAGE } from '../../add/useStartChat';
import { tryTrackOpenFromWebDeepLink } from './openFromWeb';

interface WebLink {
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
function tryToReportVisit({ linkedRole, page, linkedId, sourceUrl }: WebLink): boolean {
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
 * Handles a role's page that was opened by a link from outside the app:
 * - If the user already has the role, replaces the page by its chat.
 * - If the role does not exist, shows a toast and replaces the page by the tabs.
 * - Otherwise the page stays.
 *
 * Reports the visit in the first and the last case.
 */
export function useWebLink(link: WebLink): void {
  const { t } = useTranslation();
  const isFocused = useIsFocused();
  /** The steps that are done. Each of them happens once for each visit. */
  const steps = useRef({ isReported: false, isChatOpened: false, isClosed: false });

  // Without dependencies, because any change of the link may allow the next step.
  useEffect(() => {
    // Before the sign-in, the app shows the sign-in page. If another screen is above this page, the
    // steps below would replace that screen.
    if (!link.isFromWeb || !isFocused || !checkIsLoggedIn()) return;
    const done = steps.current;

    if (!done.isReported && !link.isReportSkipped) done.isReported = tryToReportVisit(link);

    if (link.linkedRole && !done.isChatOpened && !link.isChatRequested) {
      done.isChatOpened = true;
      void openChat(link.linkedRole.id, { from: FROM_ROLE_PAGE, replaces: true });
    }
    if (link.isUnavailable && !done.isChatOpened && !done.isClosed) {
      done.isClosed = true;
      toast.error(t('暂无数据，请稍后重试'), { id: link.unavailableToastId });
      router.replace('/(tabs)');
    }
  });
}
