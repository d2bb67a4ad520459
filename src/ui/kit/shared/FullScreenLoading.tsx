import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { GlassWrapper } from '../GlassWrapper';
import { OverlayModal } from '../overlay/OverlayModal';
import { ThemedActivityIndicator } from './ThemedActivityIndicator';

interface FullScreenLoadingProps {
  visible: boolean;
  /** Describes what the app is doing. */
  text?: string;
}

/** The user cannot cancel what the app is doing, so the back button must have no effect. */
const ignoreCloseRequest = () => undefined;

/**
 * Covers the screen with a loading indicator, so that the user cannot press anything until the app
 * has finished its work.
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
