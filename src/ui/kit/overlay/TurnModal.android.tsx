import { useEffect, useLayoutEffect, useRef } from 'react';
import { codegenNativeCommands, Modal, TextInput, type ModalProps } from 'react-native';

type Field = ReturnType<typeof TextInput.State.currentlyFocusedInput>;

/** A field that has the focus already is told so all the same: React Native's own `focus` is not. */
const native = codegenNativeCommands<{ focus: (field: NonNullable<Field>) => void }>({
  supportedCommands: ['focus'],
});

/** By then a slow phone has brought a new window to the front, too. */
const IN_FRONT_MS = 300;

/**
 * The platform's modal. Android refuses the keyboard to a window that is not in front yet, so that
 * a field which takes the focus at once would wait for it in vain.
 */
export function TurnModal({ visible = true, onShow, ...modal }: ModalProps) {
  const before = useRef<Field>(null);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  // The field of the page below keeps its focus.
  useLayoutEffect(() => {
    if (visible) before.current = TextInput.State.currentlyFocusedInput();
  }, [visible]);
  useEffect(() => () => clearTimeout(timer.current), [visible]);

  const callKeyboard = () => {
    const field = TextInput.State.currentlyFocusedInput();
    if (field && field !== before.current) native.focus(field);
  };
  return (
    <Modal
      {...modal}
      visible={visible}
      onShow={(event) => {
        callKeyboard();
        timer.current = setTimeout(callKeyboard, IN_FRONT_MS);
        onShow?.(event);
      }}
    />
  );
}
