import { router, useIsFocused } from 'expo-router';
import { useEffect, useRef } from 'react';
import { checkIsLoggedIn } from '@/core/api';
import { i18n } from '@/core/i18n';
import type { Contact } from '@/model';
import { toast } from '@/platform/toast';
import { replaceRolePageWithChat } from '../../add/replaceRolePageWithChat';
import { tryTrackOpenFromWebDeepLink } from './openFromWeb';

/** A visit to a role's page that began with a link on a website. */
interface WebLinkVisit {
  sourceUrl?: string;
  /** The id of the template or published role in the link. */
  linkId?: string;
  /** The role on the page. The id and the title are missing until the role is loaded. */
  page: { id?: string; title?: string };
  /** The role in the user's own list. Undefined if the user has not added the role. */
  chatRole?: Contact;
  /** Whether the role does not exist, or could not be loaded. */
  isUnavailable: boolean;
  unavailableToastId: string;
  /**
   * Whether the page's chat button is adding the role, or has added it. The button also opens the
   * chat, so this hook must not.
   */
  isAddingOrAdded: boolean;
  shouldReport: boolean;
}

/** Reports the visit to analytics. Returns false if the role's id or name is not known yet. */
function tryToReportVisit({ sourceUrl, linkId, page, chatRole }: WebLinkVisit): boolean {
  if (chatRole?.name) {
    return tryTrackOpenFromWebDeepLink({
      surface: 'CHAT_DETAIL',
      templateId: chatRole.templateId || linkId,
      pageId: chatRole.id,
      pageTitle: chatRole.name,
      sourceUrlParam: sourceUrl,
    });
  }
  return tryTrackOpenFromWebDeepLink({
    surface: 'DEFAULT_CHARACTER_DETAIL',
    templateId: page.id,
    pageId: page.id,
    pageTitle: page.title,
    sourceUrlParam: sourceUrl,
  });
}

/**
 * If a link on a website has opened a role's page, reports the visit to analytics, once the role is
 * known. Then opens the chat if the user has added the role, or the main screen if the role is
 * unavailable. Pass undefined for other visits.
 */
export function useWebLinkVisit(visit: WebLinkVisit | undefined): void {
  // While another screen covers this page, the redirect would replace that screen. Before the user
  // has signed in, do nothing: the sign-in mounts all screens again.
  const isActive = useIsFocused() && checkIsLoggedIn();

  const hasReported = useRef(false);
  // Run this effect after each render, because the role may not be loaded yet.
  useEffect(() => {
    if (!isActive || !visit?.shouldReport || hasReported.current) return;
    hasReported.current = tryToReportVisit(visit);
  });

  const canRedirect = isActive && !!visit && !visit.isAddingOrAdded;
  const chatRoleId = visit?.chatRole?.id;
  const unavailableToastId = visit?.isUnavailable ? visit.unavailableToastId : undefined;
  useEffect(() => {
    if (!canRedirect) return;
    if (chatRoleId) {
      replaceRolePageWithChat(chatRoleId);
    } else if (unavailableToastId) {
      toast.error(i18n.t('暂无数据，请稍后重试'), { id: unavailableToastId });
      router.replace('/(tabs)');
    }
  }, [canRedirect, chatRoleId, unavailableToastId]);
}
