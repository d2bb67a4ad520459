import { useTranslation } from 'react-i18next';
import { Modal, View } from 'react-native';
import { GlassWrapper } from '../GlassWrapper';
import { ThemedActivityIndicator } from './ThemedActivityIndicator';

/** Keeps every touch from the screen below while something must finish first. */
export function FullScreenLoading({ visible }: { visible: boolean }) {
  const { t } = useTranslation();
  return (
    <Modal transparent statusBarTranslucent animationType="fade" visible={visible}>
      <View className="flex-1 items-center justify-center bg-black/50">
        <GlassWrapper isInteractive style={{ borderRadius: 20, padding: 40 }}>
          <ThemedActivityIndicator size="large" accessibilityLabel={t('加载中...')} />
        </GlassWrapper>
      </View>
    </Modal>
  );
}
