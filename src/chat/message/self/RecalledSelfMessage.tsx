import { useTranslation } from 'react-i18next';
import type { QuotedMessage, StoredAction, UserRecalledMessageAction } from '@/model';
import { SelfTextMessage } from './SelfTextMessage';

interface RecalledSelfMessageProps {
  /** The message as it was before the user took it back. */
  payload: StoredAction | UserRecalledMessageAction['originalPayload'];
}

const LABELS: Record<string, string> = {
  sticker: '[表情]',
  user_image: '[图片]',
  user_voice: '[语音]',
};

/** What the user took back stays readable to the user. */
export function RecalledSelfMessage({ payload }: RecalledSelfMessageProps) {
  const { t } = useTranslation();
  const content = payload.type === 'text' ? payload.content : t(LABELS[payload.type] ?? '[消息]');
  const quotedMessage = 'quotedMessage' in payload ? payload.quotedMessage : undefined;
  return (
    <SelfTextMessage
      recalled
      content={content ?? ''}
      quotedMessage={quotedMessage as QuotedMessage | undefined}
    />
  );
}
