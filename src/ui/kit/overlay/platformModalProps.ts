import type { ModalProps } from 'react-native';

/** Leaves out `onShow` and `onDismiss`, because only `PlatformModal` itself needs these events. */
export type PlatformModalProps = Omit<ModalProps, 'onShow' | 'onDismiss'>;
