import { useIsFocused } from 'expo-router';
import { useEffect, useRef } from 'react';
import { checkIsLoggedIn } from '@/core/api';
import type { Contact } from '@/model';
import { tryTrackOpenFromWebDeepLink } from './openFromWeb';

/** A visit to a role's page that began with a link on a website. */
interface WebVisit {
  sourceUrl?: string;
  /** The id of the template or published role in the link. */
  linkId?: string;
  /** The role in the user's own list. If the user has added the role, the link opens its chat. */
  chatRole?: Contact;
  /** The id and the name of the role on the page. Missing until the role is loaded. */
  page?: { id?: string; title?: string };
}

/** Returns false if the role's id or name is not known yet. */
function tryToTrackVisit({ sourceUrl, linkId, chatRole, page }: WebVisit): boolean {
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
    templateId: page?.id,
    pageId: page?.id,
    pageTitle: page?.title,
    sourceUrlParam: sourceUrl,
  });
}

/**
 * Reports a visit to analytics once, as soon as the role's id and name are known. Pass undefined if
 * the visit must not be reported.
 */
export function useTrackWebVisit(visit: WebVisit | undefined): void {
  const isFocused = useIsFocused();
  const isReported = useRef(false);
  // Run this effect after each render, because the role may not be loaded yet.
  useEffect(() => {
    if (!visit || isReported.current || !isFocused || !checkIsLoggedIn()) return;
    isReported.current = tryToTrackVisit(visit);
  });
}
