import { i18n } from '@/core/i18n';

/** Returns the server's text (`fallback`) for gifts that this version of the app does not know. */
const translate = <Text extends string | undefined>(key: string, fallback: Text): string | Text =>
  i18n.exists(key) ? i18n.t(key) : fallback;

export const getLocalizedGiftName = (code: string, defaultText: string): string =>
  translate(`gift.${code}.name`, defaultText);

export const getLocalizedGiftDescription = (code: string, defaultText: string): string =>
  translate(`gift.${code}.description`, defaultText);

/**
 * Translates the placeholders of a gift's additional text fields. For example, the buyer of a villa
 * can enter the name of a co-owner.
 */
export const localizeGiftExtraFields = <Field extends { key: string; placeholder?: string }>(
  code: string,
  fields: Field[] = [],
): Field[] =>
  fields.map((field) => {
    const { key, placeholder } = field;
    const fallbackPlaceholder = placeholder && translate(placeholder, placeholder);
    return {
      ...field,
      placeholder: translate(`gift.${code}.${key}.placeholder`, fallbackPlaceholder),
    };
  });
