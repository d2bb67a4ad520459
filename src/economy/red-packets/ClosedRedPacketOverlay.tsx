import { Image } from 'expo-image';
import { useTranslation } from 'react-i18next';
import { Pressable, StyleSheet, Text } from 'react-native';
import Animated, { useReducedMotion } from 'react-native-reanimated';
import type { RedPacketMessageContent } from '@/model';
import { Button } from '@/ui/kit';
import {
  RedPacketSenderNameAndAvatar,
  type RedPacketSenderInfo,
} from './RedPacketSenderNameAndAvatar';

const flapImage =
  require('../../../assets/economy/red-packets/red-packet-model-close.png') as number;
const sealImage = require('../../../assets/economy/red-packets/red-packet-btn.png') as number;

export const RED_PACKET_OPENING_DURATION_MS = 600;

/**
 * How far the red packet's flap moves up when the packet opens, in points. The lower end of the
 * flap stays visible at the top of the card.
 */
const OPEN_FLAP_OFFSET = -334;
const ENVELOPE_POCKET_HEIGHT = 130;
/**
 * The distance from the top of the card to the seal, which covers the edge between flap and pocket.
 */
const SEAL_TOP = 278;
const SEAL_SIZE = 104;

const GOLD_COLOR = '#FDCC5B';

interface ClosedRedPacketOverlayProps {
  contact: RedPacketSenderInfo;
  redPacket: RedPacketMessageContent;
  isOpen: boolean;
  /** Called when the user opens the red packet. The parent must then set `isOpen`. */
  onOpen: () => void;
}

/**
 * Shows the closed red packet (a gift of money). When the user opens the packet, its two parts move
 * apart.
 */
export function ClosedRedPacketOverlay({
  contact,
  redPacket,
  isOpen,
  onOpen,
}: ClosedRedPacketOverlayProps) {
  const { t } = useTranslation();
  const isMotionReduced = useReducedMotion();
  const createSlideStyle = (offset: number) => ({
    transform: [{ translateY: isOpen ? offset : 0 }],
    transitionProperty: 'transform' as const,
    transitionDuration: isMotionReduced ? 0 : RED_PACKET_OPENING_DURATION_MS,
    transitionTimingFunction: 'ease-in-out' as const,
  });

  return (
    <>
      <Animated.View
        pointerEvents="none"
        className="absolute inset-x-0 bottom-0 bg-danger"
        style={[{ height: ENVELOPE_POCKET_HEIGHT }, createSlideStyle(ENVELOPE_POCKET_HEIGHT)]}
      />
      <Animated.View
        aria-hidden={isOpen}
        pointerEvents={isOpen ? 'none' : 'auto'}
        style={[StyleSheet.absoluteFill, createSlideStyle(OPEN_FLAP_OFFSET)]}
      >
        <Pressable accessible={false} tabIndex={-1} className="flex-1 px-7" onPress={onOpen}>
          <Image source={flapImage} accessibilityLabel="" style={StyleSheet.absoluteFill} />
          <RedPacketSenderNameAndAvatar
            contact={contact}
            size={32}
            ringColor={GOLD_COLOR}
            className="mt-[60px] flex-row items-center justify-center gap-2.5"
            textClassName="shrink text-gold"
          />
          <Text
            numberOfLines={3}
            allowFontScaling={false}
            className="mt-5 text-center [font-size:28px] [line-height:36px]"
            style={{ fontFamily: 'Quicksand', color: GOLD_COLOR }}
          >
            {redPacket.redPacketName ?? t('红包')}
          </Text>
        </Pressable>
      </Animated.View>
      {isOpen ? null : (
        <Button
          accessibilityLabel={t('拆开红包')}
          className="absolute self-center rounded-full"
          style={{ top: SEAL_TOP }}
          onPress={onOpen}
        >
          <Image
            source={sealImage}
            accessibilityLabel=""
            style={{ width: SEAL_SIZE, height: SEAL_SIZE }}
          />
        </Button>
      )}
    </>
  );
}
