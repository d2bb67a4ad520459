import { View } from 'react-native';
import type { QuotedMessage } from '@/model';
import { useThemeContext } from '@/ui/theme';
import { copyMessage } from '../actions/copyMessage';
import { useFavoriteToggle } from '../actions/useFavoriteToggle';
import { useMessageActions } from '../actions/useMessageActions';
import { MessageBubble } from '../bubble/MessageBubble';
import { BubbleText } from '../bubble/BubbleText';
import { useBubbleTextColor } from '../bubble/useBubbleTextColor';
import { openMessageEditor } from '../edit/editedMessage';
import { MessageContextMenu } from '../menu/MessageContextMenu';
import { useMessageContext } from '../MessageContext';
import { MsgTag } from '../receipt/MsgTag';
import { getRecalledTextBubbleStyle } from './recalledStyle';
import { UserMessageRow } from './UserMessageRow';

interface SelfTextMessageProps {
  content: string;
  quotedMessage?: QuotedMessage;
}

export function SelfTextMessage({ content, quotedMessage }: SelfTextMessageProps) {
  const { message } = useMessageContext();
  const textColor = useBubbleTextColor('user');
  const actions = useMessageActions();
  const onToggleFavorite = useFavoriteToggle({ type: 'text', content });
  return (
    <UserMessageRow quotedMessage={quotedMessage} tag={<MsgTag right />}>
      <MessageContextMenu
        {...actions}
        messageType="text"
        onEdit={() => openMessageEditor({ content, msgId: message.id, quotedMessage })}
        onCopy={() => copyMessage(content)}
        onToggleFavorite={onToggleFavorite}
      >
        <MessageBubble sender="user">
          <BubbleText sender="user" content={content} textColor={textColor} />
        </MessageBubble>
      </MessageContextMenu>
    </UserMessageRow>
  );
}

/** The text of a message that the user has recalled. */
export function RecalledTextMessage({ content, quotedMessage }: SelfTextMessageProps) {
  const { colorScheme } = useThemeContext();
  const { textColor, ...bubbleStyle } = getRecalledTextBubbleStyle(colorScheme);
  const { onDelete } = useMessageActions();
  return (
    <UserMessageRow quotedMessage={quotedMessage} tag={<MsgTag right recalled />}>
      <MessageContextMenu onDelete={onDelete} onCopy={() => copyMessage(content)}>
        <View className="rounded-2xl rounded-tr-none border px-4 py-2" style={bubbleStyle}>
          <BubbleText recalled sender="user" content={content} textColor={textColor} />
        </View>
      </MessageContextMenu>
    </UserMessageRow>
  );
}
