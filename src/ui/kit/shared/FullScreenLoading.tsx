import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { GlassWrapper } from '../GlassWrapper';
import { OverlayModal } from '../overlay/OverlayModal';
import { ThemedActivityIndicator } from './ThemedActivityIndicator';

interface FullScreenLoadingProps {
  visible: boolean;
  /** Describes the running action. */
  text?: string;
}

/** The running action cannot be cancelled, so the back button must do nothing. */
const ignoreCloseRequest = () => undefined;

/**
 * Covers the screen with a loading indicator, so that the user can press nothing while an action
 * runs.
 */
export function FullScreenLoading({ visible, text }: FullScreenLoadingProps) {
  const { t } = useTranslation();
  return (
    <OverlayModal visible={visible} onRequestClose={ignoreCloseRequest}>
      <View className="flex-1 items-center justify-center bg-black/50">
        <GlassWrapper isInteractive className="items-center gap-4 rounded-[20px] p-10">
          <ThemedActivityIndicator size="large" accessibilityLabel={text ?? t('加载中...')} />
          {text ? (
            <Text aria-hidden className="max-w-[220px] text-center text-[15px] leading-5 text-text">
              {text}
            </Text>
          ) : null}
        </GlassWrapper>
      </View>
    </OverlayModal>
  );
}
