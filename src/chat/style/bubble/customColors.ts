import type { CustomChatBubbleConfig } from '@/store/sync';
import type { CustomBubbleStyle } from '../../message/style/chatStyle';

export type BubbleColorField = keyof CustomBubbleStyle;

/** The colours that the editor for custom bubbles shows if the user has not chosen any. */
export const CUSTOM_BUBBLE_DEFAULTS: Readonly<Required<CustomBubbleStyle>> = {
  selfBackgroundColor: '#ff9cbe',
  selfBorderColor: '#ff9cbe',
  selfTextColor: '#ffffff',
  otherBackgroundColor: '#ffffff',
  otherBorderColor: '#EADDD9',
  otherTextColor: '#3A2E2E',
};

const COLOR_FIELDS = Object.keys(CUSTOM_BUBBLE_DEFAULTS) as BubbleColorField[];

export const addDefaultColors = (style: CustomBubbleStyle): Required<CustomBubbleStyle> =>
  Object.fromEntries(
    COLOR_FIELDS.map((field) => [field, style[field] || CUSTOM_BUBBLE_DEFAULTS[field]]),
  ) as Required<CustomBubbleStyle>;

export const hasCustomColors = (style: CustomBubbleStyle): boolean =>
  COLOR_FIELDS.some((field) => style[field]);

export function isSameCustomBubbleStyle(a: CustomBubbleStyle, b: CustomBubbleStyle): boolean {
  const [one, other] = [addDefaultColors(a), addDefaultColors(b)];
  return COLOR_FIELDS.every((field) => one[field].toLowerCase() === other[field].toLowerCase());
}

/** Whether the bubbles in the chat will change if `chosen` is saved in place of `saved`. */
export const hasColorChanges = (chosen: CustomBubbleStyle, saved: CustomBubbleStyle): boolean =>
  !isSameCustomBubbleStyle(chosen, saved) ||
  // Without custom colours, the bubbles get the app's normal colours. `isSameCustomBubbleStyle`
  // can miss this change, because it assumes `CUSTOM_BUBBLE_DEFAULTS` instead.
  (hasCustomColors(saved) && !hasCustomColors(chosen));

/** Converts the colours to the server's format, in which `rightBubble` is the user's bubble. */
export function toCustomChatBubbleConfig(style: CustomBubbleStyle): CustomChatBubbleConfig {
  const colors = addDefaultColors(style);
  return {
    leftBubble: {
      backgroundColor: colors.otherBackgroundColor,
      borderColor: colors.otherBorderColor,
      textColor: colors.otherTextColor,
    },
    rightBubble: {
      backgroundColor: colors.selfBackgroundColor,
      borderColor: colors.selfBorderColor,
      textColor: colors.selfTextColor,
    },
  };
}
