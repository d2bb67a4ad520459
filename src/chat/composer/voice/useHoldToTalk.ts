import { useEffect, useEffectEvent, useRef, useState } from 'react';
import type { GestureResponderEvent } from 'react-native';
import { i18n } from '@/core/i18n';
import type { UserVoiceMessageContent } from '@/model';
import { toast } from '@/platform/toast';
import { HoldToTalkRecorder, IDLE_RECORDER_STATE } from './HoldToTalkRecorder';

interface CancelableEvent {
  preventDefault: () => void;
}

interface WebKeyEvent extends CancelableEvent {
  key: string;
  repeat?: boolean;
}

/** Props for keyboard and mouse input in browsers. */
interface HoldToTalkWebProps {
  tabIndex: 0;
  onContextMenu: (event: CancelableEvent) => void;
  onKeyDown: (event: WebKeyEvent) => void;
  onKeyUp: (event: WebKeyEvent) => void;
  onBlur: () => void;
}

const isHoldKey = ({ key }: WebKeyEvent) => key === ' ' || key === 'Enter';

/**
 * Records a voice message while the user holds the button with a finger, the mouse, or the Space or
 * Enter key. Spread `gestures` onto the button's view.
 */
export function useHoldToTalk(handleSendVoice: (action: UserVoiceMessageContent) => unknown) {
  const [state, setState] = useState(IDLE_RECORDER_STATE);
  /**
   * A notice in the middle of the screen, such as "The recording is too short". Stays until the
   * caller calls `dismissNotice`.
   */
  const [notice, setNotice] = useState<string | null>(null);
  const recorder = useRef<HoldToTalkRecorder>(undefined);
  const pressY = useRef(0);
  const send = useEffectEvent(handleSendVoice);

  useEffect(() => {
    const newRecorder = new HoldToTalkRecorder({
      onChange: setState,
      onSend: (action) => send(action),
      onTooShort: () => setNotice(i18n.t('说话时间过短')),
      onFailure: (messageKey) => void toast.error(i18n.t(messageKey)),
    });
    recorder.current = newRecorder;
    return () => newRecorder.dispose();
  }, []);

  const webProps: HoldToTalkWebProps = {
    tabIndex: 0,
    onContextMenu: (event) => event.preventDefault(),
    onKeyDown(event) {
      if (event.key === 'Escape') recorder.current?.cancelPress();
      if (!isHoldKey(event)) return;
      event.preventDefault();
      if (!event.repeat) recorder.current?.press();
    },
    onKeyUp(event) {
      if (isHoldKey(event)) recorder.current?.release();
    },
    onBlur: () => recorder.current?.cancelPress(),
  };
  const gestures = {
    onStartShouldSetResponder: () => true,
    // Keep the touch until the user lifts the finger. Otherwise, another view or a long press in
    // the browser could interrupt the recording.
    onResponderTerminationRequest: () => false,
    onResponderGrant({ nativeEvent }: GestureResponderEvent) {
      pressY.current = nativeEvent.pageY;
      recorder.current?.press();
    },
    onResponderMove: ({ nativeEvent }: GestureResponderEvent) =>
      recorder.current?.move(nativeEvent.pageY - pressY.current),
    onResponderRelease: () => recorder.current?.release(),
    onResponderTerminate: () => recorder.current?.cancelPress(),
    ...webProps,
  };
  return { state, gestures, notice, dismissNotice: () => setNotice(null) };
}
