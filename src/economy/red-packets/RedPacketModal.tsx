import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';
import type { Contact, LocalMessage } from '@/model';
import { RedPacketModalCloseSvg } from '@/ui/icons';
import { MODAL_TOAST } from '@/platform/toast';
import { Button, OverlayModal, Toaster, useScreenWork } from '@/ui/kit';
import { DimmedLayer } from '@/ui/kit/overlay/DimmedLayer';
import { ClosedRedPacketOverlay, SLIDE_MS } from './ClosedRedPacketOverlay';
import { OpenRedPacket } from './OpenRedPacket';
import { readRedPacket } from './readRedPacket';
import { useSenderLine } from './RedPacketSender';
import { Sparks } from './Sparks';
import { redeemRedPacket } from './redeemRedPacket';
import { trackRedPacket } from './trackRedPacket';

interface RedPacketModalProps {
  visible: boolean;
  /** The role's message that holds the packet. */
  message?: LocalMessage | null;
  contact: Pick<Contact, 'id' | 'name' | 'avatar'>;
  onClose: () => void;
}

/** A role's red packet, to be opened and claimed. It lives as long as its chat's screen. */
export function RedPacketModal({ visible, message, contact, onClose }: RedPacketModalProps) {
  const { t } = useTranslation();
  const packet = readRedPacket(message);
  const senderLine = useSenderLine(contact.name);
  const isOpen = visible && packet !== undefined;

  // What was shown stays to be seen while the modal fades out.
  const [shown, setShown] = useState(message);
  if (packet && message !== shown) setShown(message);

  return (
    <OverlayModal visible={isOpen} aria-label={senderLine} onRequestClose={onClose}>
      <DimmedLayer backdropClassName="bg-black/70" onPressBackdrop={onClose} className="gap-6">
        {shown ? (
          <Faces key={shown.id} message={shown} contact={contact} onClose={onClose} />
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
      <Toaster providerKey={MODAL_TOAST} />
    </OverlayModal>
  );
}

interface FacesProps extends Pick<RedPacketModalProps, 'contact' | 'onClose'> {
  message: LocalMessage;
}

/** The open face, and above it the closed one until somebody opens it. */
function Faces({ message, contact, onClose }: FacesProps) {
  const begin = useScreenWork();
  const [isOpened, setIsOpened] = useState(false);
  const [isClaiming, setIsClaiming] = useState(false);
  // A double press on the seal must not claim what nobody has seen yet.
  const [isUncovered, setIsUncovered] = useState(false);
  useEffect(() => {
    if (!isOpened) return undefined;
    const timer = setTimeout(() => setIsUncovered(true), SLIDE_MS);
    return () => clearTimeout(timer);
  }, [isOpened]);
  const redPacket = readRedPacket(message);
  if (!redPacket) return null;

  const claim = async () => {
    const { isHere } = begin();
    setIsClaiming(true);
    const isSettled = await redeemRedPacket(contact.id, message);
    setIsClaiming(false);
    if (isSettled && isHere()) onClose();
  };
  return (
    <View style={styles.card}>
      <OpenRedPacket
        contact={contact}
        redPacket={redPacket}
        isCovered={redPacket.status === 'issued' && !isUncovered}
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
      {isOpened ? <Sparks /> : null}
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
