import { CAPTCHA_LOGO_URL, type CaptchaConfig } from './captchaConfig';
import { buildCaptchaScriptElements } from './captchaPageScripts';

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

/** Builds the HTML page that shows the captcha. The page and the app communicate by messages. */
export function buildCaptchaHtml(
  { region, prefix, sceneId, slideWidth, slideHeight, language }: Required<CaptchaConfig>,
  titleColor = '#333',
): string {
  const scripts = buildCaptchaScriptElements(
    { region, prefix },
    {
      SceneId: sceneId,
      mode: 'embed',
      element: '#captcha-element',
      button: '#captcha-button',
      slideStyle: { width: slideWidth, height: slideHeight },
      language,
      immediate: true,
      captchaLogoImg: CAPTCHA_LOGO_URL,
    },
  );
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
${scripts}
</body>
</html>`;
}
