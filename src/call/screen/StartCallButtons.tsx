import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { VoiceCallSvg } from '@/ui/icons';
import { CallActionButton } from './CallActionButton';
import { HangUpIcon } from './callIcons';

interface StartCallButtonsProps {
  wasMicrophoneRefused: boolean;
  onCall: () => void;
  onCancel: () => void;
}

/** Lets the user start a call that cannot start automatically. */
export function StartCallButtons({
  wasMicrophoneRefused,
  onCall,
  onCancel,
}: StartCallButtonsProps) {
  const { t } = useTranslation();
  return (
    <View className="flex-row justify-center gap-[13px]">
      <CallActionButton danger label={t('取消')} icon={<HangUpIcon />} onPress={onCancel} />
      <CallActionButton
        active
        label={t(wasMicrophoneRefused ? '重试' : '语音通话')}
        icon={<VoiceCallSvg color="#333333" />}
        onPress={onCall}
      />
    </View>
  );
}
