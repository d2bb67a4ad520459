import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';
import type { Contact, LocalMessage, RedPacketAction } from '@/model';
import { RedPacketModalCloseSvg } from '@/ui/icons';
import { MODAL_TOAST_PROVIDER_KEY } from '@/platform/toast';
import { Button, OverlayModal, Toaster, useScreenTaskStarter } from '@/ui/kit';
import { DimmedLayer } from '@/ui/kit/overlay/DimmedLayer';
import { ClosedRedPacketOverlay, RED_PACKET_OPENING_DURATION_MS } from './ClosedRedPacketOverlay';
import { OpenedRedPacket } from './OpenedRedPacket';
import { readRedPacket } from './readRedPacket';
import { useRedPacketSenderText } from './RedPacketSender';
import { RedPacketSparks } from './RedPacketSparks';
import { redeemRedPacket } from './redeemRedPacket';
import { trackRedPacketEvent } from './trackRedPacketEvent';

interface RedPacketModalProps {
  visible: boolean;
  /** The message in which a role (an AI character) has sent the red packet. */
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

  // Keep showing the last red packet while the modal fades out.
  const [shown, setShown] = useState<{ message: LocalMessage; packet: RedPacketAction }>();
  if (message && packet && message !== shown?.message) setShown({ message, packet });

  return (
    <OverlayModal
      visible={visible && packet !== undefined}
      aria-label={senderText}
      onRequestClose={onClose}
    >
      <DimmedLayer backdropClassName="bg-black/70" onPressBackdrop={onClose} className="gap-6">
        {shown ? (
          <RedPacketCard key={shown.message.id} {...shown} contact={contact} onClose={onClose} />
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

interface RedPacketCardProps extends Pick<RedPacketModalProps, 'contact' | 'onClose'> {
  message: LocalMessage;
  packet: RedPacketAction;
}

/** Shows the open red packet. Until the user opens it, the closed red packet is drawn in front. */
function RedPacketCard({ message, packet, contact, onClose }: RedPacketCardProps) {
  const beginWork = useScreenTaskStarter();
  const [isClaiming, setIsClaiming] = useState(false);
  const [phase, setPhase] = useState<'closed' | 'opening' | 'open'>('closed');
  // If the red packet was already claimed or has expired, show it open from the start.
  const isIssued = packet.status === 'issued';
  useEffect(() => {
    if (phase !== 'opening') return undefined;
    const timer = setTimeout(() => setPhase('open'), RED_PACKET_OPENING_DURATION_MS);
    return () => clearTimeout(timer);
  }, [phase]);

  const open = () => {
    if (phase !== 'closed') return;
    trackRedPacketEvent('open_red_packet_click', packet);
    setPhase('opening');
  };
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
      <OpenedRedPacket
        contact={contact}
        redPacket={packet}
        // Enable the claim button only after the opening animation. Otherwise, a double press on
        // the seal would open the red packet and claim it before the user has seen its content.
        isCovered={isIssued && phase !== 'open'}
        isClaiming={isClaiming}
        onClaim={() => void claim()}
      />
      {isIssued ? (
        <ClosedRedPacketOverlay
          contact={contact}
          redPacket={packet}
          isOpen={phase !== 'closed'}
          onOpen={open}
        />
      ) : null}
      {phase === 'closed' ? null : <RedPacketSparks />}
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
