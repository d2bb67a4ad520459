import { useEffect } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { cn } from '@/core/app';
import type { UserVoiceAction } from '@/model';
import { WaveAnimation } from '@/ui/icons/WaveAnimation';
import { ThemedText, useNoSwipeBack } from '@/ui/kit';
import { rgbToHex, rgbToRgba, useTheme } from '@/ui/theme';
import { getTalkHint } from './getTalkHint';
import { useHoldToTalk } from './useHoldToTalk';
import type { VoiceWarningInfo } from './VoiceWarningBox';
import { VoiceWarningModal } from './VoiceWarningModal';

interface VoiceInputProps {
  /** Shows what the user should know, above the composer. */
  setWarningInfo: (info: VoiceWarningInfo | null) => void;
  handleSendVoice: (action: UserVoiceAction) => unknown;
}

/** Takes the place of the text field: hold to talk, let go to send, slide up to cancel. */
export function VoiceInput({ setWarningInfo, handleSendVoice }: VoiceInputProps) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const { state, gestures, notice, setNotice } = useHoldToTalk(handleSendVoice);
  const { msg, mode } = getTalkHint(state, t) ?? {};
  useEffect(() => setWarningInfo(msg && mode ? { msg, mode } : null), [msg, mode, setWarningInfo]);

  const { isRecording, isCancelling } = state;
  // The finger that goes aside would leave the chat.
  useNoSwipeBack(isRecording);

  const tint = isCancelling ? colors.danger : colors.primary;
  return (
    <View
      accessible
      accessibilityRole="button"
      accessibilityLabel={t('按住说话')}
      className={cn(
        'min-h-11 flex-1 touch-none select-none items-center justify-center rounded-full',
        'web:cursor-pointer web:transition-colors web:duration-[120ms]',
        !isRecording && 'border border-text/10 bg-surface-muted',
      )}
      style={
        isRecording && {
          backgroundColor: rgbToRgba(tint, 0.2),
          boxShadow: `0 0 0 5px ${rgbToRgba(tint, 0.09)}`,
        }
      }
      {...gestures}
    >
      {/* A finger belongs to what it went down on, and would be lost with it. */}
      <View pointerEvents="none">
        {isRecording ? (
          <WaveAnimation
            isActive
            color={rgbToHex(tint)}
            barCount={6}
            barWidth={2}
            maxHeight={20}
            minHeight={6}
          />
        ) : (
          <ThemedText>{t('按住说话')}</ThemedText>
        )}
      </View>
      <VoiceWarningModal message={notice} setMessage={setNotice} />
    </View>
  );
}
