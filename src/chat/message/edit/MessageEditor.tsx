import { EditMsgModal } from './EditMsgModal';
import { closeEditSheet, useEditRequest } from './editRequest';

interface MessageEditorProps {
  /** Puts an action in place of the message's content. */
  editMessage: (messageId: string, action: object) => void;
}

/** Changes the words of whichever message of the chat asks for it. */
export function MessageEditor({ editMessage }: MessageEditorProps) {
  const { visible, content, msgId, quotedMessage } = useEditRequest();
  return (
    <EditMsgModal
      visible={visible}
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
