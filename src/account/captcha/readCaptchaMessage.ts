import { logger } from '@/core/diagnostics';

interface CaptchaMessage {
  type?: string;
  data?: unknown;
}

/** What the captcha's page says; nothing when it cannot be understood. */
export function readCaptchaMessage(text: string): CaptchaMessage {
  try {
    return Object(JSON.parse(text)) as CaptchaMessage;
  } catch (error) {
    logger.error('Captcha message parse error:', error);
    return {};
  }
}
