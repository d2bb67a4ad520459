import { isMessageReadyForAi } from '@/ai';
import { sensorTrack } from '@/core/analytics';
import { configAtom, useAtomValue } from '@/core/state';
import type { Contact } from '@/model';
import type { UseChatResult } from '../../session/types';

type ChatFieldsForReplyRequest = Pick<
  UseChatResult,
  'messages' | 'unreadMessageIds' | 'status' | 'hasNewer' | 'handleGenerate'
>;

/**
 * Returns the message type for analytics. A text that quotes a sticker also counts as "sticker". Do
 * not correct this, so that the numbers stay comparable.
 */
const getTrackedMessageType = (content = ''): string =>
  /"type":"(sticker|image)"/.exec(content)?.[1] ?? 'text';

/**
 * Requests replies in the old reply modes "wait" and "scroll", which only exist in data from
 * earlier app versions. Returns callbacks for when the user has stopped writing or scrolls to the
 * end.
 */
export function useRequestReplyWhenUserIsIdle(chat: ChatFieldsForReplyRequest, contact?: Contact) {
  const { replyMode } = useAtomValue(configAtom);
  const { messages, unreadMessageIds, status, hasNewer, handleGenerate } = chat;

  const requestReply = () => {
    // Do nothing while the role is replying. After a failed reply, the user can try again in the
    // error modal.
    const hasFinishedReply = status === 'streamed';
    // If newer messages are not loaded, the role would reply to an old message.
    if (!hasFinishedReply || hasNewer) return;
    // Skip images and recordings that were not converted to text, since the role cannot reply to
    // them. They stay unread.
    const hasUnread = messages.some(
      (message) => unreadMessageIds.includes(message.id) && isMessageReadyForAi(message),
    );
    if (!hasUnread) return;
    // The event always describes the last message of the chat, even if only an earlier message is
    // unread.
    const last = messages.at(-1);
    sensorTrack.click('send_delayed_message', {
      content_info: { id: last?.id, type: 'MESSAGE' },
      content_add_info: { type: getTrackedMessageType(last?.content) },
      page_info: { id: contact?.id ?? '', title: contact?.name ?? '', type: 'ROLE' },
    });
    void handleGenerate();
  };
  return {
    afterWriting: replyMode === 'wait' ? requestReply : undefined,
    afterScrolling: replyMode === 'scroll' ? requestReply : undefined,
  };
}
