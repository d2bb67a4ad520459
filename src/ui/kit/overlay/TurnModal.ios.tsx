// The package's own door to it would bring every kind of navigator along.
import { NavigationContext } from 'expo-router/build/react-navigation/core/NavigationContext';
import { createContext, useContext, useLayoutEffect, useRef, useState } from 'react';
import { Modal, type ModalProps } from 'react-native';
import Animated, { FadeIn, SlideInDown } from 'react-native-reanimated';
import { ModalRow } from './ModalRow';
import { onceInView } from './onceInView';

const outermost = new ModalRow();
const Row = createContext(outermost);

/** An iPhone keeps for ever what is taken away while it brings it in, so the app does that itself. */
const ENTRANCES = { fade: FadeIn, slide: SlideInDown, none: undefined };

/** The platform's modal, which waits until those beside it have gone. One within another need not. */
export function TurnModal({
  visible = true,
  animationType = 'none',
  onShow,
  onDismiss,
  children,
  ...modal
}: ModalProps) {
  const row = useContext(Row);
  const page = useContext(NavigationContext);
  const [within] = useState(() => new ModalRow());
  const [isHere, setIsHere] = useState(false);
  const [hasCome, setHasCome] = useState(false);
  const [isEmptied, setIsEmptied] = useState(false);
  const [show] = useState(() => (isShown: boolean) => {
    setIsHere(isShown);
    if (isShown) setHasCome(false);
    // An iPhone takes away only what is on top, so what stands within has to go first.
    setIsEmptied(!isShown && !within.isEmpty());
  });
  const isAnimated = animationType !== 'none';
  const isWithin = row !== outermost;
  useLayoutEffect(() => {
    if (!visible) return undefined;
    const join = () => row.join(show, isAnimated);
    // The dialog around it is in view, whatever has become of the page.
    return page && !isWithin ? onceInView(page, join, () => row.isUp(show)) : join();
  }, [visible, page, row, isWithin, show, isAnimated]);

  // The system also tells of the end of what it has refused to show.
  const isKnown = useRef(false);
  // One within another goes at once: the one around it may go in the same moment.
  const fadesOut = hasCome && !isWithin;
  return (
    <Modal
      {...modal}
      animationType={fadesOut ? animationType : 'none'}
      visible={isHere}
      onShow={(event) => {
        isKnown.current = true;
        setHasCome(true);
        row.hasCome(show);
        onShow?.(event);
      }}
      onDismiss={() => {
        row.hasGone(show);
        if (isKnown.current) onDismiss?.();
        isKnown.current = false;
      }}
    >
      {isEmptied ? null : (
        <Animated.View entering={ENTRANCES[animationType]} style={{ flex: 1 }}>
          <Row.Provider value={within}>{children}</Row.Provider>
        </Animated.View>
      )}
    </Modal>
  );
}
