import { sensorTrack } from '@/core/analytics';
import { logger } from '@/core/diagnostics';
import { i18n } from '@/core/i18n';
import { toast } from '@/platform/toast';
import { canStoreChatsOrShowError } from './canStoreChatsOrShowError';
import { getEmailCode, getSmsWithCaptcha } from './authApi';
import { ACCOUNT_TOAST_OPTIONS, showSignInError } from './failures';
import { recordSentCode } from './sentCode';

export const PHONE_NUMBER_LENGTH = 11;
const EMAIL = /^[^\s@]+@[^\s@]+\.[^\s@]+$/;

function showInputError(reason: string): false {
  toast.error(i18n.t(reason), ACCOUNT_TOAST_OPTIONS);
  return false;
}

/**
 * Sends a code to an e-mail address, or by SMS if there is no address. Shows the result, and
 * resolves to whether the code was sent.
 */
async function sendCodeAndShowResult(
  logLabel: string,
  request: () => Promise<unknown>,
  email?: string,
): Promise<boolean> {
  const isStorageAvailable = await canStoreChatsOrShowError();
  if (!isStorageAvailable) return false;
  try {
    await request();
  } catch (error) {
    logger.error(logLabel, error);
    sensorTrack.track('verification_code_failed');
    showSignInError(error);
    return false;
  }
  recordSentCode(email);
  toast.success(i18n.t('验证码已发送'), ACCOUNT_TOAST_OPTIONS);
  return true;
}

/**
 * Sends a code to a phone number in mainland China. `captchaVerifyParam` is the solution of a
 * captcha. Shows the result, and resolves to whether the code was sent.
 */
export async function sendSmsCode(phone: string, captchaVerifyParam: string): Promise<boolean> {
  if (phone.length !== PHONE_NUMBER_LENGTH) return showInputError('请输入正确的手机号');
  if (!captchaVerifyParam) return showInputError('请先完成安全验证');
  return sendCodeAndShowResult('Send SMS error:', () =>
    getSmsWithCaptcha(phone, captchaVerifyParam),
  );
}

export const normalizeEmail = (address: string): string => address.trim().toLowerCase();

/**
 * Sends a code to an e-mail address. Shows the result, and resolves to whether the code was sent.
 */
export async function sendEmailCode(address: string): Promise<boolean> {
  const email = normalizeEmail(address);
  if (!EMAIL.test(email)) return showInputError('请输入正确的邮箱');
  return sendCodeAndShowResult('Send email code error:', () => getEmailCode(email), email);
}
