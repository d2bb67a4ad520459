import {
  ALIYUN_CAPTCHA_SCRIPT_URL,
  CAPTCHA_LOGO_URL,
  CAPTCHA_SCRIPT_MAX_WAIT,
  CAPTCHA_SCRIPT_POLL_INTERVAL,
  type CaptchaConfig,
} from './captchaConfig';
import { CAPTCHA_PAGE_SCRIPT } from './captchaPageScript';

const buildCaptchaCss = (titleColor: string) => `
  * { margin: 0; padding: 0; box-sizing: border-box; }
  html, body {
    width: 100%; height: 100%; overflow: hidden; background: transparent;
    font-family: -apple-system, BlinkMacSystemFont, "Segoe UI", Roboto, sans-serif;
  }
  .container {
    display: flex; flex-direction: column; align-items: center; justify-content: center;
    width: 100%; height: 100%; padding: 16px 8px; gap: 16px;
  }
  .title { font-size: 18px; font-weight: 600; color: ${titleColor}; }
  #captcha-element {
    display: flex; justify-content: center; width: 100%; min-height: 40px; overflow: hidden;
  }
  #captcha-element > div { max-width: 100%; }
  #captcha-button { display: none; }`;

const escapeAttribute = (text: string): string =>
  text.replace(/[&"'<>]/g, (character) => `&#${character.charCodeAt(0)};`);

/**
 * Converts a value to JavaScript text for a script element. Escapes "</script>", which would end
 * the element.
 */
const toScriptLiteral = (value: unknown): string =>
  JSON.stringify(value).replace(/[<>&\u2028\u2029]/g, (character) => {
    return `\\u${character.charCodeAt(0).toString(16).padStart(4, '0')}`;
  });

/** Builds the HTML page that shows the captcha. The page and the app communicate by messages. */
export function buildCaptchaHtml(
  { region, prefix, sceneId, slideWidth, slideHeight, language }: Required<CaptchaConfig>,
  titleColor = '#333',
): string {
  // The captcha service defines the names of these options, so do not rename them.
  const options = {
    SceneId: sceneId,
    mode: 'embed',
    element: '#captcha-element',
    button: '#captcha-button',
    slideStyle: { width: slideWidth, height: slideHeight },
    language,
    immediate: true,
    captchaLogoImg: CAPTCHA_LOGO_URL,
  };
  const startArguments = [options, CAPTCHA_SCRIPT_MAX_WAIT, CAPTCHA_SCRIPT_POLL_INTERVAL]
    .map(toScriptLiteral)
    .join(', ');
  // Keep the order of the three scripts. The first sets `AliyunCaptchaConfig` for the second, which
  // comes from the captcha service. The third starts the captcha.
  return `<!DOCTYPE html>
<html lang="zh">
<head>
<meta charset="UTF-8">
<meta name="viewport" content="width=device-width, initial-scale=1.0, maximum-scale=1.0, user-scalable=no">
<style>${buildCaptchaCss(titleColor)}</style>
</head>
<body>
<div class="container">
  <div class="title">安全验证</div>
  <div id="captcha-element"></div>
  <button id="captcha-button">点击进行验证</button>
</div>
<script>${CAPTCHA_PAGE_SCRIPT}
  window.AliyunCaptchaConfig = ${toScriptLiteral({ region, prefix })};
</script>
<script src="${escapeAttribute(ALIYUN_CAPTCHA_SCRIPT_URL)}"
  onload="log('Script loaded')"
  onerror="log('ERROR: Script load failed'); post('error', 'CDN script load failed')"></script>
<script>startCaptcha(${startArguments});</script>
</body>
</html>`;
}
