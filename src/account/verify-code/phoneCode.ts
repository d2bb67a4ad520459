export const CHINA_CALLING_CODE = '86';
export const SMS_CODE_LENGTH = 4;

/** Formats "13800138000" as "138 0013 8000". */
export const formatPhoneNumber = (phone: string): string =>
  phone.replace(/(\d{3})(\d{4})(\d{4})/, '$1 $2 $3');

/**
 * Whether two phone numbers are the same. `profileNumber` begins with its country code. `phone` is
 * a Chinese number without a country code.
 */
export const isProfileNumber = (profileNumber: string | undefined, phone: string): boolean =>
  profileNumber?.endsWith(phone) ?? false;
