import { useTranslation } from 'react-i18next';
import { Modal, View } from 'react-native';
import { GlassWrapper } from '../GlassWrapper';
import { useBrowserBack } from '../navigation/useBrowserBack';
import { ThemedActivityIndicator } from './ThemedActivityIndicator';

const stay = () => undefined;

/** Keeps every touch from the screen below while something must finish first. */
export function FullScreenLoading({ visible }: { visible: boolean }) {
  const { t } = useTranslation();
  // What is on its way to the server can no longer be discarded.
  useBrowserBack(visible, stay);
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
