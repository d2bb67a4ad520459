import { createContext, useContext, useLayoutEffect, useState } from 'react';
import { Modal, type ModalProps } from 'react-native';
import Animated, { FadeIn, SlideInDown } from 'react-native-reanimated';
import { ModalRow } from './ModalRow';

const Row = createContext(new ModalRow());

/** An iPhone keeps for ever what is taken away while it brings it in, so the app does that itself. */
const ENTRANCES = { fade: FadeIn, slide: SlideInDown, none: undefined };

/** The platform's modal, which waits until those beside it have gone. One within another need not. */
export function TurnModal({ visible = true, onShow, onDismiss, children, ...modal }: ModalProps) {
  const row = useContext(Row);
  const [within] = useState(() => new ModalRow());
  const [isHere, setIsHere] = useState(false);
  const [hasCome, setHasCome] = useState(false);
  const isAnimated = modal.animationType !== 'none';
  useLayoutEffect(
    () => (visible ? row.join(setIsHere, isAnimated) : undefined),
    [visible, row, isAnimated],
  );
  return (
    <Modal
      {...modal}
      // Only for the way out.
      animationType={hasCome ? modal.animationType : 'none'}
      visible={isHere}
      onShow={(event) => {
        setHasCome(true);
        row.hasCome(setIsHere);
        onShow?.(event);
      }}
      onDismiss={() => {
        setHasCome(false);
        row.hasGone(setIsHere);
        onDismiss?.();
      }}
    >
      <Animated.View entering={ENTRANCES[modal.animationType ?? 'none']} style={{ flex: 1 }}>
        <Row.Provider value={within}>{children}</Row.Provider>
      </Animated.View>
    </Modal>
  );
}
