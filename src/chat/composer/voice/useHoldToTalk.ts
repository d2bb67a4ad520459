import { useEffect, useEffectEvent, useRef, useState } from 'react';
import type { GestureResponderEvent } from 'react-native';
import { i18n } from '@/core/i18n';
import type { UserVoiceAction } from '@/model';
import { toast } from '@/platform/toast';
import { AT_REST, HoldToTalk } from './HoldToTalk';

interface KeyPress {
  key: string;
  repeat?: boolean;
  preventDefault: () => void;
}

const isHoldKey = ({ key }: KeyPress) => key === ' ' || key === 'Enter';

/** Recording by a held finger, mouse button or key. */
export function useHoldToTalk(handleSendVoice: (action: UserVoiceAction) => unknown) {
  const [state, setState] = useState(AT_REST);
  const [notice, setNotice] = useState<string | null>(null);
  const talk = useRef<HoldToTalk>(undefined);
  const startY = useRef(0);
  const send = useEffectEvent(handleSendVoice);

  useEffect(() => {
    const own = new HoldToTalk({
      onChange: setState,
      onSend: (action) => send(action),
      onTooShort: () => setNotice(i18n.t('说话时间过短')),
      onFailure: (text) => void toast.error(i18n.t(text)),
    });
    talk.current = own;
    return () => own.end();
  }, []);

  /** Only browsers know of these. */
  const browserOnly: object = {
    tabIndex: 0,
    onContextMenu: (event: KeyPress) => event.preventDefault(),
    onKeyDown(event: KeyPress) {
      if (event.key === 'Escape') talk.current?.terminate();
      if (!isHoldKey(event)) return;
      event.preventDefault();
      if (!event.repeat) talk.current?.press();
    },
    onKeyUp: (event: KeyPress) => isHoldKey(event) && talk.current?.release(),
    onBlur: () => talk.current?.terminate(),
  };
  const gestures = {
    onStartShouldSetResponder: () => true,
    // The browser's own long press would take the finger away.
    onResponderTerminationRequest: () => false,
    onResponderGrant({ nativeEvent }: GestureResponderEvent) {
      startY.current = nativeEvent.pageY;
      talk.current?.press();
    },
    onResponderMove: ({ nativeEvent }: GestureResponderEvent) =>
      talk.current?.move(nativeEvent.pageY - startY.current),
    onResponderRelease: () => talk.current?.release(),
    onResponderTerminate: () => talk.current?.terminate(),
    ...browserOnly,
  };
  return { state, gestures, notice, setNotice };
}
