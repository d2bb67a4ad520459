import type { CustomChatBubbleConfig } from '@/store/sync';
import type { CustomBubbleStyle } from '../../message/style/chatStyle';

export type ColorField = keyof CustomBubbleStyle;

/** The initial colours of the editor for custom bubbles. */
export const CUSTOM_BUBBLE_DEFAULTS: Readonly<Required<CustomBubbleStyle>> = {
  selfBackgroundColor: '#ff9cbe',
  selfBorderColor: '#ff9cbe',
  selfTextColor: '#ffffff',
  otherBackgroundColor: '#ffffff',
  otherBorderColor: '#EADDD9',
  otherTextColor: '#3A2E2E',
};

const COLOR_FIELDS = Object.keys(CUSTOM_BUBBLE_DEFAULTS) as ColorField[];

/** Returns all six colours, with the defaults for missing ones. */
export const fillColors = (style: CustomBubbleStyle): Required<CustomBubbleStyle> =>
  Object.fromEntries(
    COLOR_FIELDS.map((field) => [field, style[field] || CUSTOM_BUBBLE_DEFAULTS[field]]),
  ) as Required<CustomBubbleStyle>;

export const hasColors = (style: CustomBubbleStyle): boolean =>
  COLOR_FIELDS.some((field) => style[field]);

export function isSameCustomBubbleStyle(a: CustomBubbleStyle, b: CustomBubbleStyle): boolean {
  const [one, other] = [fillColors(a), fillColors(b)];
  return COLOR_FIELDS.every((field) => one[field].toLowerCase() === other[field].toLowerCase());
}

/** Converts the colours to the format of the server. */
export function toCustomChatBubbleConfig(style: CustomBubbleStyle): CustomChatBubbleConfig {
  const colors = fillColors(style);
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
