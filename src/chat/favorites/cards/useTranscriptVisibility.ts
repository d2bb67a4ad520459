import { sensorTrack } from '@/core/analytics';
import { favoriteVoiceTextVisibilityAtom, useAtom } from '@/core/state';
import type { FavoriteItem } from '@/model';

export const getRoleForAnalytics = ({ cid, contactName }: FavoriteItem) => ({
  id: cid,
  title: contactName,
  type: 'ROLE',
});

/**
 * Returns whether a voice message has a transcript, whether the transcript is visible, and a
 * function that shows or hides it.
 */
export function useTranscriptVisibility(item: FavoriteItem) {
  const { messageId } = item;
  const [visibility, setVisibility] = useAtom(favoriteVoiceTextVisibilityAtom);
  const isShown = visibility[messageId] ?? true;
  const toggle = () => {
    sensorTrack.click('message_action_click', {
      content_info: {
        id: messageId,
        type: 'MESSAGE',
        content: isShown ? 'undo_to_text' : 'to_text',
      },
      page_info: getRoleForAnalytics(item),
    });
    setVisibility((known) => ({ ...known, [messageId]: !(known[messageId] ?? true) }));
  };
  return { hasText: item.content.trim() !== '', isShown, toggle };
}
