import type { AndroidNativeProps, IOSNativeProps } from '@react-native-community/datetimepicker';

export interface DateTimePickerProps {
  value: Date;
  onChange: (value: Date) => void;
  mode?: 'date' | 'time';
  display?: { ios?: IOSNativeProps['display']; android?: AndroidNativeProps['display'] };
  minimumDate?: Date;
  maximumDate?: Date;
  /** How the button that opens the dialog shows the value. */
  format?: string;
  is24h?: boolean;
  /** For the button that opens the dialog. */
  androidClassName?: string;
  accessibilityLabel?: string;
}
