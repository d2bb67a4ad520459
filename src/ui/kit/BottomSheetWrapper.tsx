import { Sheet, type SheetProps } from './Sheet';

export interface BottomSheetWrapperProps extends SheetProps {
  show: boolean;
}

/** A sheet that slides up over the screen in which it stands while `show` is true. */
export const BottomSheetWrapper = ({ show, ...sheet }: BottomSheetWrapperProps) =>
  show ? <Sheet {...sheet} /> : null;
