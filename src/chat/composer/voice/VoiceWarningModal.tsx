import { useEffect, useEffectEvent, useState } from 'react';
import { View } from 'react-native';
import { WarningIcon } from '@/ui/icons';
import { OverlayModal, ThemedText } from '@/ui/kit';

interface VoiceWarningModalProps {
  /** Null hides the modal. */
  message: string | null;
  /** Called with null after `timeout`, to hide the modal. */
  setMessage: (message: null) => void;
  /** How long the message is shown, in milliseconds. */
  timeout?: number;
}

/**
 * Android's back button does nothing while the message is shown, because the message closes by
 * itself.
 */
const ignoreCloseRequest = () => undefined;

/** A short message in the middle of the screen. Closes automatically after `timeout`. */
export function VoiceWarningModal({ message, setMessage, timeout = 1000 }: VoiceWarningModalProps) {
  // Keep showing the last message while the modal fades out.
  const [shownMessage, setShownMessage] = useState(message);
  if (message && message !== shownMessage) setShownMessage(message);
  const clearMessage = useEffectEvent(() => setMessage(null));
  useEffect(() => {
    if (!message) return undefined;
    const timer = setTimeout(() => clearMessage(), timeout);
    return () => clearTimeout(timer);
  }, [message, timeout]);

  return (
    <OverlayModal visible={Boolean(message)} onRequestClose={ignoreCloseRequest}>
      <View className="flex-1 items-center justify-center">
        <View
          role="alert"
          className="w-[140px] items-center gap-3 rounded-2xl bg-text-muted px-3 py-5"
        >
          <WarningIcon />
          <ThemedText type="md" color="#ffffff" className="text-center font-bold">
            {shownMessage}
          </ThemedText>
        </View>
      </View>
    </OverlayModal>
  );
}
