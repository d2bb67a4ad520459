import { useTranslation } from '@/core/i18n/useTranslation';
import type { EndedCallMessageContent } from '@/model';
import { getCallRecordLabel } from '@/roles/unread';
import { ThemedText } from '@/ui/kit';
import { useMessageActions } from '../actions/useMessageActions';
import { MessageBubble } from '../bubble/MessageBubble';
import { PressableCard } from '../cards/PressableCard';
import { MessageContextMenu } from '../menu/MessageContextMenu';
import { useMessageContext } from '../MessageContext';
import { MsgTag } from '../receipt/MsgTag';
import { CallRecordMessage } from './CallRecordMessage';
import { UserMessageRow } from './UserMessageRow';

/** The record of a voice call. A press starts another call. */
export function UserCallMessage({ action }: { action: EndedCallMessageContent }) {
  const { t } = useTranslation();
  const { onCallAgain } = useMessageContext();
  const { onDelete } = useMessageActions();
  const note = action.memorySynced ? (
    <ThemedText type="sm" color="#8D8D8D" className="pt-2 text-center">
      {t('通话记录已同步')}
    </ThemedText>
  ) : null;
  return (
    <UserMessageRow isWide tag={<MsgTag right hideReadStatus />} note={note}>
      <MessageContextMenu onDelete={onDelete}>
        <PressableCard
          label={`${t('语音通话')}, ${getCallRecordLabel(action, t)}`}
          onPress={onCallAgain && (() => onCallAgain(action))}
        >
          <MessageBubble sender="user">
            <CallRecordMessage action={action} />
          </MessageBubble>
        </PressableCard>
      </MessageContextMenu>
    </UserMessageRow>
  );
}
