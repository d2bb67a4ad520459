import type { TFunction } from 'i18next';
import { Text } from 'react-native';
import type { Contact } from '@/model';
import { toContactListReviewLabel } from '@/roles/contacts/reviewStatus';

interface ConversationTagProps {
  contact: Contact;
  t: TFunction;
}

/** Shows the review status of a role that the user has published. */
export function ReviewStatusTag({ contact, t }: ConversationTagProps) {
  const label = contact.sourceDeleted ? undefined : toContactListReviewLabel(contact);
  return label ? (
    <Text className="shrink-0 rounded-md border-[0.4px] border-[#CBCBCB] px-1 text-[10px] leading-[14px] text-text/70">
      {t(label)}
    </Text>
  ) : null;
}

/**
 * The labels "[Red packet]" (a gift of money) and "[Transfer]" before the preview of a chat. A red
 * label means that the payment is still pending.
 */
export function RedPacketAndTransferTags({ contact, t }: ConversationTagProps) {
  const isRedPacketPending = !!contact.pendingRedPacketMessages?.length;
  const isTransferPending = !!contact.pendingTransferMessages?.length;
  const shouldShowRedPacket = isRedPacketPending || contact.lastMessageType === 'red_packet';
  const shouldShowTransfer =
    contact.lastMessageType === 'transfer' || (isTransferPending && !shouldShowRedPacket);

  return (
    <>
      {shouldShowRedPacket ? (
        <Text className={isRedPacketPending ? 'text-danger' : undefined}>{`[${t('红包')}] `}</Text>
      ) : null}
      {shouldShowTransfer ? (
        <Text className={isTransferPending && !isRedPacketPending ? 'text-danger' : undefined}>
          {`[${t('转账')}] `}
        </Text>
      ) : null}
    </>
  );
}
