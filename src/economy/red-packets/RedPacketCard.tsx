import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import type { Contact, LocalMessage, RedPacketMessageContent } from '@/model';
import { useScreenTaskStarter } from '@/ui/kit';
import { ClosedRedPacketOverlay, RED_PACKET_OPENING_DURATION_MS } from './ClosedRedPacketOverlay';
import { OpenedRedPacket } from './OpenedRedPacket';
import { RedPacketSparks } from './RedPacketSparks';
import { redeemRedPacket } from './redeemRedPacket';
import { trackRedPacketEvent } from './trackRedPacketEvent';

interface RedPacketCardProps {
  message: LocalMessage;
  /** The parsed content of `message`. */
  packet: RedPacketMessageContent;
  contact: Pick<Contact, 'id' | 'name' | 'avatar'>;
  onClose: () => void;
}

/** How far the user has opened the red packet. "opening" lasts as long as the animation. */
type OpeningPhase = 'closed' | 'opening' | 'open';

function useOpeningPhase() {
  const [phase, setPhase] = useState<OpeningPhase>('closed');
  useEffect(() => {
    if (phase !== 'opening') return undefined;
    const timer = setTimeout(() => setPhase('open'), RED_PACKET_OPENING_DURATION_MS);
    return () => clearTimeout(timer);
  }, [phase]);
  return { phase, startOpening: () => setPhase('opening') };
}

/** Shows a red packet (a gift of money), which is closed until the user opens it. */
export function RedPacketCard({ message, packet, contact, onClose }: RedPacketCardProps) {
  const startScreenTask = useScreenTaskStarter();
  const [isClaiming, setIsClaiming] = useState(false);
  const { phase, startOpening } = useOpeningPhase();
  // Only issued red packets are closed at first. Claimed and expired red packets are shown open.
  const isIssued = packet.status === 'issued';
  // The claim button is disabled until the opening animation has ended. Otherwise, a double press
  // would open the red packet and also claim it.
  const isCovered = isIssued && phase !== 'open';

  const open = () => {
    if (phase !== 'closed') return;
    trackRedPacketEvent('open_red_packet_click', packet);
    startOpening();
  };
  /** Never rejects. */
  const claim = async () => {
    const { isStillCurrent } = startScreenTask();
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
        isCovered={isCovered}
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
