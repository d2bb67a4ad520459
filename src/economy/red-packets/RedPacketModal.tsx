import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import type { Contact, LocalMessage } from '@/model';
import { RedPacketModalCloseSvg } from '@/ui/icons';
import { MODAL_TOAST_PROVIDER_KEY } from '@/platform/toast';
import { Button, OverlayModal, Toaster } from '@/ui/kit';
import { DimmedLayer } from '@/ui/kit/overlay/DimmedLayer';
import { getRedPacketContent } from './getRedPacketContent';
import { RedPacketCard } from './RedPacketCard';
import { useRedPacketSentByLabel } from './RedPacketSenderNameAndAvatar';

interface RedPacketModalProps {
  visible: boolean;
  /** The message in which a role (an AI character) has sent the red packet. */
  message?: LocalMessage | null;
  contact: Pick<Contact, 'id' | 'name' | 'avatar'>;
  onClose: () => void;
}

function useLastDefinedValue<Value>(value: Value | undefined): Value | undefined {
  const [lastValue, setLastValue] = useState(value);
  if (value !== undefined && value !== lastValue) setLastValue(value);
  return value ?? lastValue;
}

/**
 * Lets the user open and claim a red packet (a gift of money) from a role. Render this component
 * even while `visible` is false, so that the modal can fade out when it closes.
 */
export function RedPacketModal({ visible, message, contact, onClose }: RedPacketModalProps) {
  const { t } = useTranslation();
  const senderText = useRedPacketSentByLabel(contact.name);
  const redPacketMessage = message && getRedPacketContent(message) ? message : undefined;
  // Keep showing the last red packet while the modal fades out.
  const shownMessage = useLastDefinedValue(redPacketMessage);
  const shownPacket = getRedPacketContent(shownMessage);

  return (
    <OverlayModal
      visible={visible && redPacketMessage !== undefined}
      aria-label={senderText}
      onRequestClose={onClose}
    >
      <DimmedLayer backdropClassName="bg-black/70" onPressBackdrop={onClose} className="gap-6">
        {shownMessage && shownPacket ? (
          <RedPacketCard
            key={shownMessage.id}
            message={shownMessage}
            packet={shownPacket}
            contact={contact}
            onClose={onClose}
          />
        ) : null}
        <Button
          accessibilityLabel={t('关闭')}
          hitSlop={12}
          className="rounded-full"
          onPress={onClose}
        >
          <RedPacketModalCloseSvg />
        </Button>
      </DimmedLayer>
      <Toaster providerKey={MODAL_TOAST_PROVIDER_KEY} />
    </OverlayModal>
  );
}
