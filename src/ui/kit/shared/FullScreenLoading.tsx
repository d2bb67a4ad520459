import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { GlassWrapper } from '../GlassWrapper';
import { OverlayModal } from '../overlay/OverlayModal';
import { ThemedActivityIndicator } from './ThemedActivityIndicator';

interface FullScreenLoadingProps {
  visible: boolean;
  /** Says what is under way. */
  text?: string;
}

/** What is on its way to the server can no longer be discarded. */
const stay = () => undefined;

/** Keeps every touch from the screen below while something must finish first. */
export function FullScreenLoading({ visible, text }: FullScreenLoadingProps) {
  const { t } = useTranslation();
  return (
    <OverlayModal visible={visible} onRequestClose={stay}>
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
