import { textSize } from '@/ui/theme/textSize';
import { ChatSystemHint, ChatSystemHintText } from './ChatSystemHint';

/** Something that happened in the chat, such as a tap, on one line. */
export const StatusMsg = ({ content }: { content: string }) => (
  <ChatSystemHint>
    <ChatSystemHintText type="sm" numberOfLines={1} style={{ lineHeight: textSize(16) }}>
      {content}
    </ChatSystemHintText>
  </ChatSystemHint>
);
