/*
 * Connects the message menu to app state. One hook gathers the message, the profile and the
 * favourites and lets `getMenuEntries` choose the buttons; the other returns a function that
 * reports a choice to analytics. Both read `useMessageContext`, so they belong in components below
 * its provider.
 */
import { useState } from 'react';
import { getRecallEligibility } from '@/ai';
import { sensorTrack, type AnalyticsProperties } from '@/core/analytics';
import { useProfile } from '@/core/profile';
import { favoritesAtom, useAtomValue } from '@/core/state';
import { useMessageContext } from '../MessageContext';
import { getMenuEntries, type MessageMenuEntry, type MessageMenuInput } from './menuEntries';

/**
 * Returns the menu's buttons. Checks only once whether the message can be recalled, so that the
 * button does not disappear while the menu is open.
 */
export function useMenuEntries(input: MessageMenuInput): MessageMenuEntry[] {
  const { message, canFavorite } = useMessageContext();
  const { permissionDetails } = useProfile().profile;
  const favorites = useAtomValue(favoritesAtom);
  // The initialiser runs on the first render only, so the result lasts until the component
  // unmounts; a new mount checks again.
  const [canRecall] = useState(() => getRecallEligibility(message).canRecall);
  // The input is spread first, so the values read here win over fields of the same name. A missing
  // permission counts as not allowed to edit.
  return getMenuEntries({
    ...input,
    canRecall,
    canFavorite,
    canEdit: permissionDetails?.allowDangerousEdit === true,
    isFavorite: favorites.some(({ messageId }) => messageId === input.messageId),
    syncStatus: message.syncStatus,
  });
}

export function useMenuChoiceTracker(messageId: string) {
  const { contact } = useMessageContext();
  return (content: string) => {
    const properties: AnalyticsProperties = {
      content_info: { id: messageId, type: 'MESSAGE', content },
    };
    // Without a contact id, the event is still sent, just without `page_info`.
    if (contact?.id) {
      properties.page_info = { id: contact.id, title: contact.name, type: 'ROLE' };
    }
    sensorTrack.click('message_action_click', properties);
  };
}
