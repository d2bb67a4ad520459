import { scaleWithTextSize } from '@/ui/theme/scaleWithTextSize';
import { ChatSystemHint, ChatSystemHintText } from './ChatSystemHint';

/** A one-line notice of an event in the chat, such as a nudge. */
export const StatusMsg = ({ content }: { content: string }) => (
  <ChatSystemHint>
    <ChatSystemHintText type="sm" numberOfLines={1} style={{ lineHeight: scaleWithTextSize(16) }}>
      {content}
    </ChatSystemHintText>
  </ChatSystemHint>
);
