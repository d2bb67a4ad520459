import { useEffect, useEffectEvent, useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { Keyboard, View } from 'react-native';
import { toast } from '@/platform/toast';
import { TrashIcon, UploadSvg } from '@/ui/icons';
import { PlayIcon } from '@/ui/icons/PlayIcon';
import { Button, ThemedText } from '@/ui/kit';
import type { VoiceFile } from '../service/fileTypes';
import {
  ALLOWED_AUDIO_LENGTH_SECONDS,
  VOICE_UPLOAD_DURATION_SECONDS,
} from '../service/uploadLimits';
import { pickRecording, showVoiceUploadErrorToast } from './pickRecording';
import { useCloningScreenAudioPlayer } from './useCloningScreenAudioPlayer';

interface VoiceUploadBtnProps {
  /** The URI of the selected recording. */
  file?: string;
  /** Called with the new recording, or with null to remove the selected recording. */
  updateFile: (file: VoiceFile | null) => void;
  /**
   * Whether a voice is being generated from the recording. The user cannot remove the recording
   * during this time.
   */
  disableDelete?: boolean;
}

const UPLOAD_TOAST_OPTIONS = { id: 'upload' };
const PILL_CLASS = 'min-h-[52px] flex-row items-center rounded-[26px]';

/**
 * Lets the user pick a recording, and then shows the recording with its duration. Removes a
 * recording that is too short or too long.
 */
export function VoiceUploadBtn({
  file: uri,
  updateFile,
  disableDelete = false,
}: VoiceUploadBtnProps) {
  const { t } = useTranslation();
  const pick = async () => {
    const picked = await pickRecording();
    if (picked) updateFile(picked);
  };
  const removeUnlessGenerating = () => {
    if (disableDelete) toast.error(t('当前音色正在生成中，无法删除'));
    else updateFile(null);
  };
  // Without the key, a new recording would use the player of the previous recording, and its
  // duration would not be checked.
  if (uri) {
    return (
      <SelectedRecording
        key={uri}
        uri={uri}
        onRemove={removeUnlessGenerating}
        onInvalidDuration={() => updateFile(null)}
      />
    );
  }
  return (
    <Button
      accessibilityLabel={t('上传文件')}
      text={t('上传文件')}
      slot={<UploadSvg />}
      className={`${PILL_CLASS} bg-surface-muted`}
      textClassName="text-[15px]"
      onPress={() => void pick()}
    />
  );
}

/**
 * Checks the duration of a recording once, as soon as the player knows it, and shows the result.
 * Calls `onInvalidDuration` if the recording is too short or too long.
 */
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

interface SelectedRecordingProps {
  uri: string;
  /**
   * Removes the recording. If a voice is being generated from the recording, shows an error
   * instead.
   */
  onRemove: () => void;
  onInvalidDuration: () => void;
}

function SelectedRecording({ uri, onRemove, onInvalidDuration }: SelectedRecordingProps) {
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
    <View className={`${PILL_CLASS} bg-primary/20 pr-1`}>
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
