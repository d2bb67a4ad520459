import { useFocusEffect, useIsFocused } from 'expo-router';
import { useCallback } from 'react';
import { EditMsgModal } from './EditMsgModal';
import { closeEditSheet, useEditRequest } from './editRequest';

interface MessageEditorProps {
  /** Puts an action in place of the message's content. */
  editMessage: (messageId: string, action: object) => void;
}

/**
 * Changes the words of whichever message of the chat asks for it. Of several chats that are open,
 * the one in front does. Each chat has an editor of its own.
 */
export function MessageEditor({ editMessage }: MessageEditorProps) {
  const isFocused = useIsFocused();
  // The next chat would take the words for one of its own messages.
  useFocusEffect(useCallback(() => closeEditSheet, []));
  const { visible, content, msgId, quotedMessage } = useEditRequest();
  return (
    <EditMsgModal
      visible={visible && isFocused}
      content={content}
      onSave={(words) =>
        editMessage(msgId, {
          type: 'text',
          content: words,
          ...(quotedMessage && { quotedMessage }),
        })
      }
      onClose={closeEditSheet}
    />
  );
}
