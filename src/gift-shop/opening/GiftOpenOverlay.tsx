import { Image } from 'expo-image';
import { useMemo } from 'react';
import { useTranslation } from 'react-i18next';
import { ScrollView, StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { sensorTrack } from '@/core/analytics';
import type { LocalMessage } from '@/model';
import { getGiftImageAsset } from '@/ui/gifts';
import { TopicModalCloseIcon } from '@/ui/icons';
import { Button, OverlayModal } from '@/ui/kit';
import { OverlayEffect } from './effects/OverlayEffect';
import { getGiftImageAndMessageSize } from './getGiftImageAndMessageSize';
import { getGiftTheme, getGiftHaloSource, getGiftThemeColor } from './giftThemes';
import { GiftOpenImageWithHalo } from './GiftOpenImageWithHalo';
import { ListenHeartButton } from './ListenHeartButton';
import { parseGiftMessage } from './parseGiftMessage';
import { useHasLoadedImages } from './useHasLoadedImages';
import {
  getGiftTrackingProperties,
  useOpenedGiftTracking,
  type PageTrackInfo,
} from './useOpenedGiftTracking';

interface GiftOpenOverlayProps {
  visible: boolean;
  /** The message with the gift that the user has pressed. */
  message?: LocalMessage | null;
  onClose: () => void;
  /** Called when the user presses the button to hear what the role says about the gift. */
  onListenHeart?: () => void;
  meteorExpectedCount?: number;
  /** The gift's product code. */
  giftType: string;
  /** Describes the chat in which the gift is opened, for analytics. */
  pageInfo?: PageTrackInfo;
}

export function GiftOpenOverlay({
  visible,
  message,
  onClose,
  onListenHeart,
  meteorExpectedCount = 8,
  giftType,
  pageInfo,
}: GiftOpenOverlayProps) {
  const { t } = useTranslation();
  const gift = useMemo(() => parseGiftMessage(message), [message]);
  useOpenedGiftTracking(visible ? gift : undefined, pageInfo);

  const handleListen = () => {
    if (gift) sensorTrack.click('view_gift_history_click', getGiftTrackingProperties(gift));
    onListenHeart?.();
  };
  return (
    <OverlayModal visible={visible} aria-label={t('礼物已经拆开')} onRequestClose={onClose}>
      <GiftAnimation
        type={giftType}
        messageText={gift?.message}
        isMoving={visible}
        meteorCount={meteorExpectedCount}
        onClose={onClose}
        onListen={handleListen}
      />
    </OverlayModal>
  );
}

interface GiftAnimationProps {
  type: string;
  messageText?: string;
  isMoving: boolean;
  meteorCount: number;
  onClose: () => void;
  onListen: () => void;
}

function GiftAnimation({
  type,
  messageText,
  isMoving,
  meteorCount,
  onClose,
  onListen,
}: GiftAnimationProps) {
  const { t } = useTranslation();
  const { width, height } = useWindowDimensions();
  const { background, backgroundColor } = getGiftTheme(type);
  const isReady = useHasLoadedImages([
    background,
    getGiftHaloSource(type),
    getGiftImageAsset(type, 'open'),
  ]);
  const { side, messageHeight } = getGiftImageAndMessageSize({ width, height }, !!messageText);

  return (
    <View className="overflow-hidden" style={{ width, height, backgroundColor }}>
      {isReady ? (
        <>
          <Image
            source={background}
            accessibilityLabel=""
            contentFit="fill"
            style={StyleSheet.absoluteFill}
          />
          <OverlayEffect
            width={width}
            height={height}
            enabled={isMoving}
            giftType={type}
            meteorExpectedCount={meteorCount}
          />
          <View pointerEvents="box-none" className="flex-1 px-8">
            <View pointerEvents="none" style={{ flex: 0.1 }} />
            <View
              pointerEvents="box-none"
              className="items-center justify-center"
              style={{ flex: 0.6 }}
            >
              <GiftOpenImageWithHalo type={type} size={side} />
              {messageText ? (
                <GiftMessageText
                  text={messageText}
                  glow={getGiftThemeColor(type)}
                  maxHeight={messageHeight}
                />
              ) : null}
            </View>
            <View
              pointerEvents="box-none"
              className="items-center justify-end"
              style={{ flex: 0.3, paddingBottom: 0.06 * height }}
            >
              <ListenHeartButton type={type} onPress={onListen} />
            </View>
          </View>
        </>
      ) : null}
      <Button
        accessibilityLabel={t('关闭')}
        hitSlop={12}
        className="touch-target absolute h-7 w-7"
        style={{ top: 0.07 * height, right: 0.05 * width }}
        onPress={onClose}
      >
        <TopicModalCloseIcon width={28} height={28} color="#ffffff66" />
      </Button>
    </View>
  );
}

function GiftMessageText({
  text,
  glow,
  maxHeight,
}: {
  text: string;
  glow: string;
  maxHeight: number;
}) {
  return (
    <ScrollView
      className="shrink-0 grow-0 self-stretch"
      style={{ maxHeight }}
      showsVerticalScrollIndicator={false}
    >
      <Text
        className="p-4 text-center text-[20px] leading-[29px] text-white"
        style={[styles.messageText, { textShadowColor: glow }]}
      >
        {text}
      </Text>
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  messageText: {
    fontWeight: '200',
    textShadowRadius: 16,
    textShadowOffset: { width: 0, height: 0 },
  },
});
