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
 * Labels for transfers and red packets (gifts of money), shown before the preview. A label is shown
 * while a payment is pending, or if the last message is a payment. Labels of pending payments are
 * red.
 */
export function PaymentTags({ contact, t }: ConversationTagProps) {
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
