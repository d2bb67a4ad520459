import type { TFunction } from 'i18next';
import { Text } from 'react-native';
import type { Contact } from '@/model';
import { toContactListReviewLabel } from '@/roles/contacts/reviewStatus';

interface TagProps {
  contact: Contact;
  t: TFunction;
}

/** How the review of a published role stands. */
export function ReviewTag({ contact, t }: TagProps) {
  const label = contact.sourceDeleted ? undefined : toContactListReviewLabel(contact);
  return label ? (
    <Text className="shrink-0 rounded-md border-[0.4px] border-[#CBCBCB] px-1 text-[10px] leading-[14px] text-text/70">
      {t(label)}
    </Text>
  ) : null;
}

/** Says before the preview that money is waiting, or was the last thing to be sent. */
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
