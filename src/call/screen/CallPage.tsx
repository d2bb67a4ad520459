import { activateKeepAwakeAsync, deactivateKeepAwake } from 'expo-keep-awake';
import { useFocusEffect } from 'expo-router';
import { useCallback, useEffect } from 'react';
import { useTranslation } from 'react-i18next';
import { Pressable, StatusBar, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { sensorTrack } from '@/core/analytics';
import { useProfile } from '@/core/profile';
import { configAtom, momentsAtom, useAtomValue } from '@/core/state';
import type { Contact } from '@/model';
import { useToastBottomOffset } from '@/ui/kit';
import { useTrtcCall, type TrtcCall } from '../run';
import { AiDialogueState, getVoiceCallTrackPayload } from '../session';
import { CallBackground } from './CallBackground';
import { CallControls } from './CallControls';
import { CallAvatar } from './CallAvatar';
import { StartCallButtons } from './StartCallButtons';
import { getStatusLine } from './getStatusLine';
import { CallRecharge } from './CallRecharge';
import { useCallEnd } from './useCallEnd';
import { useCallStage } from './useCallStage';
import { useCallTimer } from './useCallTimer';
import { useNetworkWarning } from './useNetworkWarning';
import { useScreenOffAtEar } from './useScreenOffAtEar';

/** The space between the buttons and the safe area at the bottom of the screen. */
const BOTTOM_PADDING = 54;
const BUTTONS_HEIGHT = 90;
/**
 * The height of the hint that shows what the role is doing, with the gap between the hint and the
 * buttons.
 */
const HINT_HEIGHT = 72;

/**
 * The screen of a voice call with a role. The call begins when the screen opens and ends when it
 * closes.
 */
export function CallPage({ contact }: { contact: Contact }) {
  const { t } = useTranslation();
  const insets = useSafeAreaInsets();
  const progress = useCallStage();
  const { stage } = progress;
  const call = useRoleCall(contact, stage === 'calling');
  const { seconds, timerText } = useCallTimer(call.connectedAt, call.connectionLostAt);
  const leave = useCallEnd({ contact, call, seconds, progress });

  const { id, avatar } = contact;
  const title = contact.name.trim() || t('语音通话');
  const sessionId = call.session?.sessionId;
  useTrackPageView(id, title);
  useKeepAwake();
  // If another screen covers this one when the call ends, this screen stays mounted. So also check
  // whether the call has ended.
  const hasEnded = ['ending', 'ended', 'error'].includes(call.phase);
  const isCalling = (stage === 'checking' || stage === 'calling') && !hasEnded;
  useScreenOffAtEar(isCalling && !call.isSpeakerOn);
  useNetworkWarning();

  const isJoined = call.phase === 'joined';
  const isConnected = isJoined && !!call.remoteUserId;
  // Show toasts directly above the buttons and the hint. Small phones have too little space for a
  // larger offset.
  useToastBottomOffset(
    insets.bottom + BOTTOM_PADDING + BUTTONS_HEIGHT + (isConnected ? HINT_HEIGHT : 0),
  );
  const isReplying =
    call.aiState === AiDialogueState.Speaking || call.aiState === AiDialogueState.Thinking;
  const canInterrupt = isJoined && isReplying && !call.connectionLostAt;
  const interrupt = () => void call.interruptAI();
  const mustAskUser = stage === 'waitingForPress' || stage === 'microphoneRefused';

  const hangUp = () => {
    const trackedCall = { roleId: id, roleTitle: title, callId: sessionId };
    const payload = getVoiceCallTrackPayload(trackedCall, { includeContentType: true });
    sensorTrack.click('voice_hangup_click', payload);
    leave();
  };

  return (
    <View className="flex-1 bg-black">
      <StatusBar barStyle="light-content" />
      <CallBackground avatar={avatar} />
      <View
        className="flex-1"
        style={{ paddingTop: insets.top, paddingBottom: insets.bottom + BOTTOM_PADDING }}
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
          <CallAvatar
            avatar={avatar}
            title={title}
            status={isConnected ? undefined : getStatusLine(stage, call, t)}
            isRinging={!call.connectedAt && isCalling}
          />
        </Pressable>
        {mustAskUser ? (
          <StartCallButtons
            wasRefused={stage === 'microphoneRefused'}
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
      <CallRecharge
        roleId={id}
        roleTitle={title}
        sessionId={sessionId}
        isNeeded={progress.needsMinutes}
        onPurchase={(minutes) => void progress.beginWithPurchase(minutes)}
        onPurchaseEnd={() => void progress.checkAgain()}
        onClose={() => leave()}
      />
    </View>
  );
}

/** Creates the call of this screen. The call begins as soon as `canBegin` is true. */
function useRoleCall(contact: Contact, canBegin: boolean): TrtcCall {
  const { profile } = useProfile();
  const moments = useAtomValue(momentsAtom);
  const config = useAtomValue(configAtom);
  const botId = contact.serverId || contact.id;
  return useTrtcCall({ botId, autoJoin: canBegin, contact, profile, moments, config });
}

function useTrackPageView(id: string, title: string): void {
  useFocusEffect(
    useCallback(() => {
      sensorTrack.setPathname('/trtc/call');
      sensorTrack.updatePageInfo({ id, title, type: 'ROLE' });
      sensorTrack.pageView();
      return () => sensorTrack.clearPageInfo();
    }, [id, title]),
  );
}

const KEEP_AWAKE_TAG = 'call';

/** Keeps the phone's screen on during the call. */
function useKeepAwake(): void {
  useEffect(() => {
    // Browsers refuse to keep the screen on in hidden tabs. This does not affect the call, so
    // ignore the failure.
    const ignoreFailure = () => undefined;
    activateKeepAwakeAsync(KEEP_AWAKE_TAG).catch(ignoreFailure);
    return () => {
      deactivateKeepAwake(KEEP_AWAKE_TAG).catch(ignoreFailure);
    };
  }, []);
}
