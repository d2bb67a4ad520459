import { Text, View } from 'react-native';
import { OverlayModal, ThemedActivityIndicator } from '@/ui/kit';

/**
 * Covers the screen while the server is working, so that the user can neither press anything nor
 * leave.
 */
export const BusyOverlay = ({ visible, text }: { visible: boolean; text: string }) => (
  <OverlayModal visible={visible} aria-label={text}>
    <View className="flex-1 items-center justify-center bg-black/30">
      <View className="min-w-[200px] max-w-[80%] items-center gap-4 rounded-3xl bg-surface px-7 py-6">
        <ThemedActivityIndicator variant="muted" />
        <Text className="text-center text-[15px] leading-[22px] text-text/70">{text}</Text>
      </View>
    </View>
  </OverlayModal>
);
