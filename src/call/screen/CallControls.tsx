import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { hasEarpiece } from '@/platform/call-room';
import type { VoiceCall } from '../run';
import { CallActionButton } from './CallActionButton';
import { CallHint } from './CallHint';
import { HangUpIcon, MicrophoneIcon, SpeakerIcon } from './callIcons';

interface CallControlsProps extends Pick<
  VoiceCall,
  'aiState' | 'connectionLostAt' | 'isMuted' | 'isSpeakerOn' | 'canToggleControls'
> {
  isConnected: boolean;
  canInterrupt: boolean;
  onInterrupt: () => void;
  onToggleMute: () => void;
  onToggleSpeaker: () => void;
  onHangup: () => void;
}

export const CALL_BUTTONS_HEIGHT = 90;
/** The height of the hint that shows what the role is doing, with the gap below it. */
export const CALL_HINT_HEIGHT = 72;

const getIconColor = (isOn: boolean) => (isOn ? '#333333' : '#ffffff');

/** Shows what the role is doing, and the buttons of a call. */
export function CallControls({
  isConnected,
  aiState,
  connectionLostAt,
  isMuted,
  isSpeakerOn,
  canToggleControls,
  canInterrupt,
  onInterrupt,
  onToggleMute,
  onToggleSpeaker,
  onHangup,
}: CallControlsProps) {
  const { t } = useTranslation();
  return (
    <>
      <View className="mb-12 min-h-6 items-center">
        {isConnected ? (
          <CallHint
            aiState={aiState}
            isReconnecting={connectionLostAt !== undefined}
            canInterrupt={canInterrupt}
            onInterrupt={onInterrupt}
          />
        ) : null}
      </View>
      <View className="flex-row justify-center gap-[13px]">
        <CallActionButton
          label={t(isMuted ? '麦克风已关' : '麦克风已开')}
          icon={<MicrophoneIcon color={getIconColor(!isMuted)} isOn={!isMuted} />}
          active={!isMuted}
          disabled={!canToggleControls}
          onPress={onToggleMute}
        />
        <CallActionButton
          danger
          label={t(isConnected ? '挂断' : '取消')}
          icon={<HangUpIcon />}
          onPress={onHangup}
        />
        {hasEarpiece ? (
          <CallActionButton
            label={t(isSpeakerOn ? '扬声器已开' : '扬声器已关')}
            icon={<SpeakerIcon color={getIconColor(isSpeakerOn)} isOn={isSpeakerOn} />}
            active={isSpeakerOn}
            disabled={!canToggleControls}
            onPress={onToggleSpeaker}
          />
        ) : null}
      </View>
    </>
  );
}
