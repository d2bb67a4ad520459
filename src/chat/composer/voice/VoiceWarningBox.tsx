import type { StyleProp, ViewStyle } from 'react-native';
import { View } from 'react-native';
import { cn } from '@/core/app';
import { DANGER_TEXT_CLASS, ThemedText } from '@/ui/kit';

/**
 * A message to the user during the recording of a voice message. With the mode "info", the message
 * is only a hint, not a warning.
 */
export interface VoiceWarningInfo {
  msg: string;
  mode: 'info' | 'warning';
}

interface VoiceWarningBoxProps {
  warningInfo: VoiceWarningInfo | null;
  style?: StyleProp<ViewStyle>;
  className?: string;
}

export function VoiceWarningBox({ warningInfo, style, className }: VoiceWarningBoxProps) {
  if (!warningInfo?.msg || !warningInfo.mode) return null;
  return (
    <View aria-live="polite" className={cn('items-center bg-transparent', className)} style={style}>
      <ThemedText
        type="sm"
        className={warningInfo.mode === 'info' ? 'text-text/70' : DANGER_TEXT_CLASS}
      >
        {warningInfo.msg}
      </ThemedText>
    </View>
  );
}
