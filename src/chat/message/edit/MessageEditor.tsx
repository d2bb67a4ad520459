import { useFocusEffect, useIsFocused } from 'expo-router';
import { useCallback } from 'react';
import type { ParsedMessageContent } from '@/model';
import { EditMsgModal } from './EditMsgModal';
import { closeMessageEditor, useMessageEditModalState } from './editedMessage';

interface MessageEditorProps {
  editMessage: (messageId: string, action: ParsedMessageContent) => void;
}

/**
 * The sheet in which the user edits a message. Opened by `openMessageEditor`. Each open chat renders
 * this component, but only the chat with the focus shows the sheet.
 */
export function MessageEditor({ editMessage }: MessageEditorProps) {
  const isFocused = useIsFocused();
  // Close the sheet when the user leaves the chat. Otherwise the next chat would show the sheet for
  // a message from another chat.
  useFocusEffect(useCallback(() => closeMessageEditor, []));
  const { visible, content, msgId, quotedMessage } = useMessageEditModalState();
  const save = (text: string) => {
    const action = { type: 'text', content: text } as const;
    editMessage(msgId, quotedMessage ? { ...action, quotedMessage } : action);
  };
  return (
    <EditMsgModal
      visible={visible && isFocused}
      content={content}
      onSave={save}
      onClose={closeMessageEditor}
    />
  );
}
