import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';
import type { Contact, LocalMessage } from '@/model';
import { RedPacketModalCloseSvg } from '@/ui/icons';
import { MODAL_TOAST_PROVIDER } from '@/platform/toast';
import { Button, OverlayModal, Toaster, useScreenTask } from '@/ui/kit';
import { DimmedLayer } from '@/ui/kit/overlay/DimmedLayer';
import { ClosedRedPacketOverlay, RED_PACKET_OPENING_MS } from './ClosedRedPacketOverlay';
import { OpenRedPacket } from './OpenRedPacket';
import { readRedPacket } from './readRedPacket';
import { useRedPacketSenderText } from './RedPacketSender';
import { RedPacketSparks } from './RedPacketSparks';
import { redeemRedPacket } from './redeemRedPacket';
import { trackRedPacket } from './trackRedPacket';

interface RedPacketModalProps {
  visible: boolean;
  /** The role's message that contains the red packet. */
  message?: LocalMessage | null;
  contact: Pick<Contact, 'id' | 'name' | 'avatar'>;
  onClose: () => void;
}

/**
 * Lets the user open and claim a red packet (a gift of money) from a role. This component stays
 * mounted with the chat's screen.
 */
export function RedPacketModal({ visible, message, contact, onClose }: RedPacketModalProps) {
  const { t } = useTranslation();
  const packet = readRedPacket(message);
  const senderText = useRedPacketSenderText(contact.name);
  const isOpen = visible && packet !== undefined;

  // Keep showing the last message while the modal fades out.
  const [shownMessage, setShownMessage] = useState(message);
  if (packet && message !== shownMessage) setShownMessage(message);

  return (
    <OverlayModal visible={isOpen} aria-label={senderText} onRequestClose={onClose}>
      <DimmedLayer backdropClassName="bg-black/70" onPressBackdrop={onClose} className="gap-6">
        {shownMessage ? (
          <RedPacketCard
            key={shownMessage.id}
            message={shownMessage}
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
      <Toaster providerKey={MODAL_TOAST_PROVIDER} />
    </OverlayModal>
  );
}

interface RedPacketCardProps extends Pick<RedPacketModalProps, 'contact' | 'onClose'> {
  message: LocalMessage;
}

/** Shows the open red packet. Until the user opens it, the closed red packet is drawn in front. */
function RedPacketCard({ message, contact, onClose }: RedPacketCardProps) {
  const beginWork = useScreenTask();
  const [isOpened, setIsOpened] = useState(false);
  const [isClaiming, setIsClaiming] = useState(false);
  // Enable the claim button only after the opening animation. Otherwise, if the user presses the
  // seal twice, the second press would claim the red packet before the user has seen its content.
  const [isOpeningDone, setIsOpeningDone] = useState(false);
  useEffect(() => {
    if (!isOpened) return undefined;
    const timer = setTimeout(() => setIsOpeningDone(true), RED_PACKET_OPENING_MS);
    return () => clearTimeout(timer);
  }, [isOpened]);
  const redPacket = readRedPacket(message);
  if (!redPacket) return null;

  const claim = async () => {
    const { isStillCurrent } = beginWork();
    setIsClaiming(true);
    try {
      const isDone = await redeemRedPacket(contact.id, message);
      if (isDone && isStillCurrent()) onClose();
    } finally {
      setIsClaiming(false);
    }
  };
  return (
    <View style={styles.card}>
      <OpenRedPacket
        contact={contact}
        redPacket={redPacket}
        isCovered={redPacket.status === 'issued' && !isOpeningDone}
        isClaiming={isClaiming}
        onClaim={() => void claim()}
      />
      {redPacket.status === 'issued' ? (
        <ClosedRedPacketOverlay
          contact={contact}
          redPacket={redPacket}
          onOpen={() => {
            trackRedPacket('open_red_packet_click', redPacket);
            setIsOpened(true);
          }}
        />
      ) : null}
      {isOpened ? <RedPacketSparks /> : null}
    </View>
  );
}

const styles = StyleSheet.create({
  card: {
    width: 297,
    height: 435,
    borderRadius: 16,
    overflow: 'hidden',
    backgroundColor: '#FFF8F0',
  },
});
