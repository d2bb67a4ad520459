export const CHINA_CALLING_CODE = '86';
export const SMS_CODE_LENGTH = 4;

/** Formats "13800138000" as "138 0013 8000". */
export const formatPhoneNumber = (phone: string): string =>
  phone.replace(/(\d{3})(\d{4})(\d{4})/, '$1 $2 $3');

/**
 * Whether the number in a profile, which begins with its country code, is the Chinese number
 * `phone`, which has none.
 */
export const isProfileNumber = (profileNumber: string | undefined, phone: string): boolean =>
  profileNumber?.endsWith(phone) ?? false;
