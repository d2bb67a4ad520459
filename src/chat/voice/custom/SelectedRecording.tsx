import { useEffect, useEffectEvent, useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { Keyboard, View } from 'react-native';
import { toast } from '@/platform/toast';
import { TrashIcon } from '@/ui/icons';
import { PlayIcon } from '@/ui/icons/PlayIcon';
import { Button, ThemedText } from '@/ui/kit';
import {
  ALLOWED_AUDIO_LENGTH_SECONDS,
  VOICE_UPLOAD_DURATION_SECONDS,
} from '../service/uploadLimits';
import { useCloningScreenAudioPlayer } from './useCloningScreenAudioPlayer';
import { showVoiceUploadErrorToast } from './voiceUploadFailure';

const UPLOAD_TOAST_OPTIONS = { id: 'upload' };

interface SelectedRecordingProps {
  uri: string;
  /** Called when the user presses the button that removes the recording. */
  onRemove: () => void;
  onInvalidDuration: () => void;
}

/**
 * A recording that the user can play and remove. Checks the duration only once, so give the
 * component a new `key` for each recording.
 */
export function SelectedRecording({ uri, onRemove, onInvalidDuration }: SelectedRecordingProps) {
  const { t } = useTranslation();
  const player = useCloningScreenAudioPlayer(uri);
  // The file is on this device, so it loads in a moment. If the duration stays unknown, the device
  // cannot play the format. The server may still be able to clone a voice from the file.
  const durationSeconds = player.isLoaded && player.duration > 0 ? player.duration : undefined;
  const isPlayable = durationSeconds !== undefined;
  useRecordingDurationCheck(durationSeconds, onInvalidDuration);

  const togglePlayback = () => {
    Keyboard.dismiss();
    if (isPlayable) player.toggle({ fromStart: false });
    else toast.error(t('当前文件暂不支持本地预览，可直接开始生成'), UPLOAD_TOAST_OPTIONS);
  };
  return (
    <View className="min-h-[52px] flex-row items-center rounded-[26px] bg-primary/20 pr-1">
      <Button
        className="min-h-[52px] flex-1 justify-start gap-2.5 rounded-[26px] pl-4"
        onPress={togglePlayback}
      >
        {isPlayable ? <PlayIcon playing={player.isPlaying} /> : null}
        <ThemedText type="moment" className="shrink">
          {isPlayable
            ? t('音色文件已上传 {{time}}s', { time: durationSeconds.toFixed(1) })
            : t('音色文件已上传（时长将在服务端校验）')}
        </ThemedText>
      </Button>
      <Button accessibilityLabel={t('删除')} className="h-11 w-11 rounded-full" onPress={onRemove}>
        <TrashIcon size={22} />
      </Button>
    </View>
  );
}

/** Checks the duration once, as soon as it is known, and shows the result in a toast. */
function useRecordingDurationCheck(
  durationSeconds: number | undefined,
  onInvalidDuration: () => void,
): void {
  const { t } = useTranslation();
  const isChecked = useRef(false);
  const check = useEffectEvent((seconds: number) => {
    if (isChecked.current) return;
    isChecked.current = true;
    const { min, max } = ALLOWED_AUDIO_LENGTH_SECONDS;
    if (seconds >= min && seconds <= max) {
      toast.success(t('文件上传成功'), UPLOAD_TOAST_OPTIONS);
      return;
    }
    // The message contains the recommended duration, which is stricter than the check.
    const problem = t('音频时长需在{{min}}-{{max}}秒之间', VOICE_UPLOAD_DURATION_SECONDS);
    showVoiceUploadErrorToast(problem, UPLOAD_TOAST_OPTIONS);
    onInvalidDuration();
  });
  useEffect(() => {
    if (durationSeconds !== undefined) check(durationSeconds);
  }, [durationSeconds]);
}
