import type { TFunction } from 'i18next';
import { useEffect, useEffectEvent } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { cn } from '@/core/app';
import type { UserVoiceMessageContent } from '@/model';
import { WaveAnimation } from '@/ui/icons/WaveAnimation';
import { ThemedText, useDisableSwipeBack } from '@/ui/kit';
import { rgbToHex, rgbToRgba, useTheme } from '@/ui/theme';
import { MAX_RECORDING_SECONDS, type HoldToTalkState } from './HoldToTalkRecorder';
import { useHoldToTalk } from './useHoldToTalk';
import type { VoiceWarningInfo } from './VoiceWarningBox';
import { VoiceWarningModal } from './VoiceWarningModal';

/** When a recording is this long, the hint begins to count down the remaining seconds. */
const COUNTDOWN_START_SECONDS = 50;

function getRecordingHint(
  { isRecording, isCancelling, seconds }: HoldToTalkState,
  t: TFunction,
): VoiceWarningInfo | null {
  const count = MAX_RECORDING_SECONDS - seconds;
  if (!isRecording) return null;
  // Show the countdown even while the user is cancelling. The hint about cancelling is less
  // important, because the button is already red.
  if (seconds >= COUNTDOWN_START_SECONDS && count > 0) {
    return { msg: t('{{count}}秒后将停止录音', { count }), mode: 'warning' };
  }
  if (isCancelling) return { msg: t('松手取消发送'), mode: 'warning' };
  return count > 0 ? { msg: t('松手发送，上移取消'), mode: 'info' } : null;
}

interface VoiceInputProps {
  /**
   * Shows a hint above the composer, or hides it if `hint` is null. Also called with null when this
   * component unmounts.
   */
  setWarningInfo: (hint: VoiceWarningInfo | null) => void;
  /** Sends a finished recording. The result is ignored. */
  handleSendVoice: (action: UserVoiceMessageContent) => unknown;
}

/**
 * The button that replaces the text field in voice mode. The user holds it to talk, releases it to
 * send, and slides up to cancel.
 */
export function VoiceInput({ setWarningInfo, handleSendVoice }: VoiceInputProps) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const { state, gestures, notice, dismissNotice } = useHoldToTalk(handleSendVoice);
  const { msg, mode } = getRecordingHint(state, t) ?? {};
  const showHint = useEffectEvent(setWarningInfo);
  // Depend on the fields of the hint, which is a new object in each render. Otherwise, the composer
  // would re-render with each second of the recording.
  useEffect(() => {
    showHint(msg && mode ? { msg, mode } : null);
    return () => showHint(null);
  }, [msg, mode]);

  const { isRecording, isCancelling } = state;
  // Disable the swipe back, since moving the finger sideways would close the chat during a
  // recording.
  useDisableSwipeBack(isRecording);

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
      {/*
       * Let only the button receive touches. If a child received a touch and then unmounted, the
       * touch would end.
       */}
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
      <VoiceWarningModal message={notice} setMessage={dismissNotice} />
    </View>
  );
}
