import type { TFunction } from 'i18next';
import { Text } from 'react-native';
import type { Contact } from '@/model';
import { toContactListReviewLabel } from '@/roles/contacts/reviewStatus';

interface TagProps {
  contact: Contact;
  t: TFunction;
}

/** Shows the review status of a published role. */
export function ReviewTag({ contact, t }: TagProps) {
  const label = contact.sourceDeleted ? undefined : toContactListReviewLabel(contact);
  return label ? (
    <Text className="shrink-0 rounded-md border-[0.4px] border-[#CBCBCB] px-1 text-[10px] leading-[14px] text-text/70">
      {t(label)}
    </Text>
  ) : null;
}

/**
 * Tags before the preview: for a transfer or red packet that is pending or that was the last
 * message. Pending ones are red.
 */
export function MoneyTags({ contact, t }: TagProps) {
  const redPacketWaits = !!contact.pendingRedPacketMessages?.length;
  const transferWaits = !!contact.pendingTransferMessages?.length;
  const showsRedPacket = redPacketWaits || contact.lastMessageType === 'red_packet';
  const showsTransfer =
    contact.lastMessageType === 'transfer' || (transferWaits && !showsRedPacket);

  return (
    <>
      {showsRedPacket ? (
        <Text className={redPacketWaits ? 'text-danger' : undefined}>{`[${t('红包')}] `}</Text>
      ) : null}
      {showsTransfer ? (
        <Text className={transferWaits && !redPacketWaits ? 'text-danger' : undefined}>
          {`[${t('转账')}] `}
        </Text>
      ) : null}
    </>
  );
}
