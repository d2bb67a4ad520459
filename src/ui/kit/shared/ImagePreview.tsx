import { Image, type ImageProps } from 'expo-image';
import { useTranslation } from 'react-i18next';
import { Pressable, StatusBar, View } from 'react-native';
import { SafeAreaView } from 'react-native-safe-area-context';
import { TopicModalCloseIcon } from '../../icons/composer/topicIcons';
import { OverlayModal } from '../overlay/OverlayModal';

/** An image that fills the screen. A press, the back button or Escape closes it. */
export function ImagePreview({
  source,
  onClose,
}: {
  source: ImageProps['source'];
  onClose: () => void;
}) {
  const { t } = useTranslation();
  return (
    <OverlayModal onRequestClose={onClose} aria-label={t('查看图片')}>
      <StatusBar barStyle="light-content" />
      <View className="flex-1 bg-black/90">
        <SafeAreaView style={{ flex: 1 }}>
          <Pressable
            accessibilityRole="button"
            accessibilityLabel={t('关闭')}
            className="absolute left-3.5 top-[78px] z-10 h-11 w-11 items-center justify-center"
            onPress={onClose}
          >
            <View className="h-10 w-10 items-center justify-center rounded-full bg-black/50">
              <TopicModalCloseIcon color="white" />
            </View>
          </Pressable>
          <Pressable accessible={false} tabIndex={-1} className="flex-1 px-4" onPress={onClose}>
            <Image source={source} style={{ flex: 1 }} contentFit="contain" transition={200} />
          </Pressable>
        </SafeAreaView>
      </View>
    </OverlayModal>
  );
}
