import { isMessageReadyForAi } from '@/ai';
import { sensorTrack } from '@/core/analytics';
import { configAtom, useAtomValue } from '@/core/state';
import type { Contact, LocalMessage } from '@/model';
import type { UseChatResult } from '../../session/types';

type ChatFieldsForReplyRequest = Pick<
  UseChatResult,
  'messages' | 'unreadMessageIds' | 'status' | 'hasNewer' | 'handleGenerate'
>;

/**
 * Requests replies in the old reply modes "wait" and "scroll", which only exist in data from
 * earlier app versions. Returns callbacks for when the user has stopped writing or scrolls to the
 * end.
 */
export function useRequestReplyWhenUserIsIdle(chat: ChatFieldsForReplyRequest, contact?: Contact) {
  const { replyMode } = useAtomValue(configAtom);
  const { messages, unreadMessageIds, status, hasNewer, handleGenerate } = chat;

  const requestReply = () => {
    // Do nothing after a failed reply, because the user can try again in the error modal.
    const isReplyingOrFailed = status !== 'streamed';
    // If newer messages are not loaded, the role would reply to an old message.
    if (isReplyingOrFailed || hasNewer) return;
    // Skip images and recordings that were not converted to text, since the role cannot reply to
    // them. They stay unread.
    const hasUnread = messages.some(
      (message) => unreadMessageIds.includes(message.id) && isMessageReadyForAi(message),
    );
    if (!hasUnread) return;
    trackReplyRequest(messages.at(-1), contact);
    void handleGenerate();
  };
  return {
    afterWriting: replyMode === 'wait' ? requestReply : undefined,
    afterScrolling: replyMode === 'scroll' ? requestReply : undefined,
  };
}

/** `last` is the last message of the chat, even if only an earlier message is unread. */
function trackReplyRequest(last: LocalMessage | undefined, contact: Contact | undefined): void {
  // A text that quotes a sticker also counts as "sticker". Do not correct this, so that the numbers
  // stay comparable.
  const type = /"type":"(sticker|image)"/.exec(last?.content ?? '')?.[1] ?? 'text';
  sensorTrack.click('send_delayed_message', {
    content_info: { id: last?.id, type: 'MESSAGE' },
    content_add_info: { type },
    page_info: { id: contact?.id ?? '', title: contact?.name ?? '', type: 'ROLE' },
  });
}
