import type { ModalProps } from 'react-native';

/** Only `PlatformModal` itself needs the events that phones send when a modal opens or closes. */
export type PlatformModalProps = Omit<ModalProps, 'onShow' | 'onDismiss'>;
