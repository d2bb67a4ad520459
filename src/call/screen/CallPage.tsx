import { useFocusEffect } from 'expo-router';
import { useCallback } from 'react';
import { useTranslation } from 'react-i18next';
import { Pressable, StatusBar, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { sensorTrack } from '@/core/analytics';
import type { Contact } from '@/model';
import { useMoveToastsAboveBottomView } from '@/ui/kit';
import { getVoiceCallTrackPayload } from '../session';
import { CallAvatar } from './CallAvatar';
import { CallBackground } from './CallBackground';
import { CALL_BUTTONS_HEIGHT, CALL_HINT_HEIGHT, CallControls } from './CallControls';
import { CallMinutesRecharge } from './CallMinutesRecharge';
import { StartCallButtons } from './StartCallButtons';
import { useCallScreen } from './useCallScreen';

/** The space between the buttons and the safe area at the bottom of the screen. */
const BOTTOM_PADDING = 54;

export function CallPage({ contact }: { contact: Contact }) {
  const { t } = useTranslation();
  const insets = useSafeAreaInsets();
  const { call, canInterrupt, endCall, progress, state, ...screen } = useCallScreen(contact);
  const isConnected = state === 'connected';

  const { id, avatar } = contact;
  const title = contact.name.trim() || t('语音通话');
  useTrackPageView(id, title);
  // Show toasts directly above the buttons and the hint, not higher, because small phones have
  // little space.
  useMoveToastsAboveBottomView(
    insets.bottom + BOTTOM_PADDING + CALL_BUTTONS_HEIGHT + (isConnected ? CALL_HINT_HEIGHT : 0),
  );

  const interrupt = () => void call.interruptAI();
  const hangUp = () => {
    const trackedCall = { roleId: id, roleTitle: title, callId: call.session?.sessionId };
    const payload = getVoiceCallTrackPayload(trackedCall, { includeContentType: true });
    sensorTrack.click('voice_hangup_click', payload);
    endCall();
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
          {screen.timerText}
        </Text>
        {/* For screen readers and keyboards, `CallControls` has a button that does the same. */}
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
            status={screen.statusText}
            isRinging={state === 'ringing'}
          />
        </Pressable>
        {state === 'waitingForUser' ? (
          <StartCallButtons
            wasMicrophoneRefused={progress.stage === 'microphoneRefused'}
            onCall={screen.checkAndBegin}
            onCancel={() => endCall()}
          />
        ) : (
          <CallControls
            isConnected={isConnected}
            aiState={call.aiState}
            connectionLostAt={call.connectionLostAt}
            isMuted={call.isMuted}
            isSpeakerOn={call.isSpeakerOn}
            canToggleControls={call.canToggleControls}
            canInterrupt={canInterrupt}
            onInterrupt={interrupt}
            onToggleMute={() => void call.toggleMute()}
            onToggleSpeaker={() => void call.toggleSpeaker()}
            onHangup={hangUp}
          />
        )}
      </View>
      <CallMinutesRecharge
        show={progress.stage === 'noMinutes'}
        roleId={id}
        roleTitle={title}
        callId={progress.stage === 'noMinutes' ? progress.callId : undefined}
        onPurchase={(minutes) => void screen.beginWithPurchase(minutes)}
        refreshMinutes={() => void screen.beginIfMinutesArrived()}
        onClose={() => endCall()}
      />
    </View>
  );
}

function useTrackPageView(id: string, title: string): void {
  useFocusEffect(
    useCallback(() => {
      return sensorTrack.enterPage('/trtc/call', { id, title, type: 'ROLE' });
    }, [id, title]),
  );
}
