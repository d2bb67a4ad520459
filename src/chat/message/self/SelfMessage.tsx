import { memo, useMemo } from 'react';
import { useTranslation } from 'react-i18next';
import { readContent, type QuotedMessage } from '@/model';
import { Sticker } from '../content/Sticker';
import { summarizeMessage } from '../content/summarizeMessage';
import { StatusMsg } from '../frames/StatusMsg';
import { useMessageContext } from '../MessageContext';
import { RecalledSelfMessage } from './RecalledSelfMessage';
import { SelfRow } from './SelfRow';
import { SelfTextMessage } from './SelfTextMessage';

/** A message that the user sent, by the kind of its content. */
export const SelfMessage = memo(function SelfMessage() {
  const { t } = useTranslation();
  const { message, contact } = useMessageContext();
  const action = useMemo(() => readContent(message.content), [message.content]);
  const { quotedMessage } = action;

  if (action.type === 'recalled_message' && action.originalPayload) {
    return <RecalledSelfMessage payload={action.originalPayload} />;
  }
  if (message.isRecalled) return <RecalledSelfMessage payload={action} />;

  switch (action.type) {
    case 'text':
      return <SelfTextMessage content={action.content ?? ''} quotedMessage={quotedMessage} />;
    case 'sticker':
      return action.image ? (
        <SelfRow quotedMessage={quotedMessage}>
          <Sticker key={message.id} sticker={action} />
        </SelfRow>
      ) : (
        <SelfTextMessage content={summarizeMessage(message)} quotedMessage={quotedMessage} />
      );
    case 'tap':
      return (
        <StatusMsg
          content={t('我拍了拍"{{name}}"{{suffix}}', {
            name: contact?.name || t('对方'),
            suffix: action.suffix ?? '',
          })}
        />
      );
    case 'red_packet':
      return <StatusMsg content={summarizeMessage(message, contact)} />;
    default:
      return (
        <SelfTextMessage
          content={summarizeMessage(message, contact)}
          quotedMessage={quotedMessage as QuotedMessage | undefined}
        />
      );
  }
});
