import { isUnderstood } from '@/ai';
import { sensorTrack } from '@/core/analytics';
import { configAtom, useAtomValue } from '@/core/state';
import type { Contact } from '@/model';
import type { UseChatResult } from '../../session/types';

type DelayedChat = Pick<
  UseChatResult,
  'messages' | 'unreadMessageIds' | 'status' | 'hasNewer' | 'handleGenerate'
>;

const typeOf = (content = ''): string => /"type":"(sticker|image)"/.exec(content)?.[1] ?? 'text';

/** In the reply modes "wait" and "scroll", has the role answer what the user has written so far. */
export function useDelayedReply(chat: DelayedChat, contact?: Contact) {
  const { replyMode } = useAtomValue(configAtom);
  const { messages, unreadMessageIds, status, hasNewer, handleGenerate } = chat;

  const reply = () => {
    // A picture that has failed stays unread, and is no reason to answer what was answered before.
    const waits = messages.some((one) => unreadMessageIds.includes(one.id) && isUnderstood(one));
    if (hasNewer || status !== 'streamed' || !waits) return;
    const last = messages.at(-1);
    sensorTrack.click('send_delayed_message', {
      content_info: { id: last?.id, type: 'MESSAGE' },
      content_add_info: { type: typeOf(last?.content) },
      page_info: { id: contact?.id ?? '', title: contact?.name ?? '', type: 'ROLE' },
    });
    void handleGenerate();
  };
  return {
    afterWriting: replyMode === 'wait' ? reply : undefined,
    afterScrolling: replyMode === 'scroll' ? reply : undefined,
  };
}
