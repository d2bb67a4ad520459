import { scaleFontSizeInBrowsers } from '@/ui/theme/scaleFontSizeInBrowsers';
import { ChatSystemHint, ChatSystemHintText } from './ChatSystemHint';

/** A one-line notice of an event in the chat, such as a nudge. */
export const StatusMsg = ({ content }: { content: string }) => (
  <ChatSystemHint>
    <ChatSystemHintText
      type="sm"
      numberOfLines={1}
      style={{ lineHeight: scaleFontSizeInBrowsers(16) }}
    >
      {content}
    </ChatSystemHintText>
  </ChatSystemHint>
);
