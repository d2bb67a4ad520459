import type { AndroidNativeProps, IOSNativeProps } from '@react-native-community/datetimepicker';

export interface DateTimePickerProps {
  value: Date;
  onChange: (value: Date) => void;
  mode: 'date' | 'time';
  display?: { ios?: IOSNativeProps['display']; android?: AndroidNativeProps['display'] };
  minimumDate?: Date;
  maximumDate?: Date;
  /**
   * Format of the value on the button that opens the picker, "HH:mm" by default. iOS has no such
   * button.
   */
  format?: string;
  /**
   * Whether the picker uses the 24-hour format instead of AM and PM. On iOS, this has an effect
   * only if the app's language is English. In browsers, it has no effect.
   */
  is24h?: boolean;
  /** Class names of the button that opens the picker, on Android and in browsers. */
  androidClassName?: string;
  /** The label of the button that opens the picker, for screen readers. iOS has no such button. */
  accessibilityLabel?: string;
}
