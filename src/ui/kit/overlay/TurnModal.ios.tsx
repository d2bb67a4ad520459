import { createContext, useContext, useLayoutEffect, useState } from 'react';
import { Modal, type ModalProps } from 'react-native';
import { ModalRow } from './ModalRow';

const Row = createContext(new ModalRow());

/** The platform's modal, which waits until those beside it have gone. One within another need not. */
export function TurnModal({ visible = true, onShow, onDismiss, children, ...modal }: ModalProps) {
  const row = useContext(Row);
  const [within] = useState(() => new ModalRow());
  const [isHere, setIsHere] = useState(false);
  const isAnimated = modal.animationType !== 'none';
  useLayoutEffect(
    () => (visible ? row.join(setIsHere, isAnimated) : undefined),
    [visible, row, isAnimated],
  );
  return (
    <Modal
      {...modal}
      visible={isHere}
      onShow={(event) => {
        row.hasCome(setIsHere);
        onShow?.(event);
      }}
      onDismiss={() => {
        row.hasGone(setIsHere);
        onDismiss?.();
      }}
    >
      <Row.Provider value={within}>{children}</Row.Provider>
    </Modal>
  );
}
