import { useTranslation } from 'react-i18next';
import { Pressable, StatusBar, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { sensorTrack } from '@/core/analytics';
import type { Contact } from '@/model';
import { useToastFoot } from '@/ui/kit';
import { AiDialogueState, getVoiceCallTrackPayload } from '../session';
import { CallBackdrop } from './CallBackdrop';
import { CallControls } from './CallControls';
import { CallFace } from './CallFace';
import { CallQuestion } from './CallQuestion';
import { getStatusLine } from './getStatusLine';
import { MoreMinutes } from './MoreMinutes';
import { useCallEnd } from './useCallEnd';
import { useCallPageView } from './useCallPageView';
import { useCallStage } from './useCallStage';
import { useCallTimer } from './useCallTimer';
import { useDarkAtEar } from './useDarkAtEar';
import { useKeepAwake } from './useKeepAwake';
import { useNetworkWarning } from './useNetworkWarning';
import { useRoleCall } from './useRoleCall';

/** Below the buttons. */
const FOOT = 54;
const BUTTONS_HEIGHT = 90;
/** Above the buttons, with its distance to them. */
const HINT_HEIGHT = 72;

/** The call with a role, from the first ring to the end. */
export function CallPage({ contact }: { contact: Contact }) {
  const { t } = useTranslation();
  const insets = useSafeAreaInsets();
  const progress = useCallStage();
  const { stage } = progress;
  const call = useRoleCall(contact, stage === 'calling');
  const { seconds, timerText } = useCallTimer(call.connectedAt, call.brokenSince);
  const leave = useCallEnd({ contact, call, seconds, progress });

  const { id, avatar } = contact;
  const title = contact.name.trim() || t('语音通话');
  const sessionId = call.session?.sessionId;
  useCallPageView(id, title);
  useKeepAwake();
  // One that is over may still lie beneath another screen.
  const isOver = ['ending', 'ended', 'error'].includes(call.phase);
  const isCalling = (stage === 'checking' || stage === 'calling') && !isOver;
  useDarkAtEar(isCalling && !call.isSpeakerOn);
  useNetworkWarning();

  const isJoined = call.phase === 'joined';
  const isConnected = isJoined && !!call.remoteUserId;
  // A short phone has no room for more between the face and the buttons.
  useToastFoot(insets.bottom + FOOT + BUTTONS_HEIGHT + (isConnected ? HINT_HEIGHT : 0));
  const isAnswering =
    call.aiState === AiDialogueState.Speaking || call.aiState === AiDialogueState.Thinking;
  const canInterrupt = isJoined && isAnswering && !call.brokenSince;
  const interrupt = () => void call.interruptAI();
  const isWaiting = stage === 'untouched' || stage === 'refused';

  const hangUp = () => {
    const tracked = { roleId: id, roleTitle: title, callId: sessionId };
    const payload = getVoiceCallTrackPayload(tracked, { includeContentType: true });
    sensorTrack.click('voice_hangup_click', payload);
    leave();
  };

  return (
    <View className="flex-1 bg-black">
      <StatusBar barStyle="light-content" />
      <CallBackdrop avatar={avatar} />
      <View
        className="flex-1"
        style={{ paddingTop: insets.top, paddingBottom: insets.bottom + FOOT }}
      >
        <Text
          role="timer"
          className="min-h-10 text-center text-[18px] leading-10 tracking-[0.5px] text-white"
          style={{ fontFamily: 'Quicksand', fontVariant: ['tabular-nums'] }}
        >
          {call.connectedAt && (isJoined || call.phase === 'ending') ? timerText : ''}
        </Text>
        <Pressable
          accessible={false}
          tabIndex={-1}
          className="flex-1"
          disabled={!canInterrupt}
          onPressIn={interrupt}
        >
          <View className="h-[57px] shrink" />
          <CallFace
            avatar={avatar}
            title={title}
            status={isConnected ? undefined : getStatusLine(stage, call, t)}
            isRinging={!call.connectedAt && isCalling}
          />
        </Pressable>
        {isWaiting ? (
          <CallQuestion
            wasRefused={stage === 'refused'}
            onCall={progress.start}
            onCancel={() => leave()}
          />
        ) : (
          <CallControls
            {...call}
            isConnected={isConnected}
            canInterrupt={canInterrupt}
            onInterrupt={interrupt}
            onToggleMute={() => void call.toggleMute()}
            onToggleSpeaker={() => void call.toggleSpeaker()}
            onHangup={hangUp}
          />
        )}
      </View>
      <MoreMinutes
        roleId={id}
        roleTitle={title}
        sessionId={sessionId}
        progress={progress}
        onClose={() => leave()}
      />
    </View>
  );
}
