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
  /** The template or bot that the link names. */
  linkedId?: string;
  /** The user's own role that was made from it. */
  linked?: Contact;
  /** The role on the page, once it is there. */
  page?: { id?: string; title?: string };
  isReportSkipped?: boolean;
  /** The user has asked for the chat on the page itself. */
  isChatAskedFor: boolean;
  /** Loading has ended, and there is nothing to show. */
  isUnavailable: boolean;
  unavailableToastId: string;
}

/** A link from the web leads into the chat that the user has, else to the role's page, else away. */
export function useWebLink(link: WebLink): void {
  const { t } = useTranslation();
  const isFocused = useIsFocused();
  const done = useRef({ isReported: false, hasJumped: false, hasLeft: false });

  // Each change may bring what one of the steps has waited for.
  useEffect(() => {
    // Start-up leads to the sign-in; and what lies on top of the page is not to be replaced.
    if (!link.isFromWeb || !isFocused || !checkIsLoggedIn()) return;
    const { current } = done;
    const { linked, page, sourceUrl: sourceUrlParam } = link;

    if (!current.isReported && !link.isReportSkipped) {
      current.isReported =
        linked?.id && linked.name
          ? tryTrackOpenFromWebDeepLink({
              surface: 'CHAT_DETAIL',
              templateId: linked.templateId || link.linkedId,
              pageId: linked.id,
              pageTitle: linked.name,
              sourceUrlParam,
            })
          : tryTrackOpenFromWebDeepLink({
              surface: 'DEFAULT_CHARACTER_DETAIL',
              templateId: page?.id,
              pageId: page?.id,
              pageTitle: page?.title,
              sourceUrlParam,
            });
    }
    if (linked && !current.hasJumped && !link.isChatAskedFor) {
      current.hasJumped = true;
      void openChat(linked.id, { from: FROM_ROLE_PAGE, replaces: true });
    }
    if (link.isUnavailable && !current.hasJumped && !current.hasLeft) {
      current.hasLeft = true;
      toast.error(t('暂无数据，请稍后重试'), { id: link.unavailableToastId });
      router.replace('/(tabs)');
    }
  });
}
