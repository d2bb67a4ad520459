/* global document, window */
/* A simple captcha with the same entry point as the service that production builds use. */
(function () {
  const css = `
    .slide { position: relative; max-width: 100%; border-radius: 999px; background: #ffe3eb; color: #8e3553; }
    .slide span { position: absolute; inset: 0 0 0 40px; display: flex; align-items: center;
      justify-content: center; font-size: 13px; pointer-events: none; }
    .slide input { appearance: none; -webkit-appearance: none; position: absolute; inset: 0; width: 100%;
      height: 100%; margin: 0; background: none; cursor: grab; touch-action: none; border-radius: 999px; }
    .slide input::-webkit-slider-thumb { appearance: none; -webkit-appearance: none; width: 52px;
      height: var(--height); border: 0; border-radius: 999px; background: #ff9cbe; box-shadow: 0 1px 4px #0003; }
    .slide input::-moz-range-thumb { width: 52px; height: var(--height); border: 0; border-radius: 999px;
      background: #ff9cbe; }
    .slide.good { background: #d9f3d0; color: #2c6b17; }`;

  window.initAliyunCaptcha = function (options) {
    const { width, height } = options.slideStyle;
    const box = document.createElement('div');
    const label = document.createElement('span');
    const slider = document.createElement('input');
    const style = document.createElement('style');
    style.textContent = css;
    box.className = 'slide';
    box.style.cssText = `width: ${Number(width)}px; height: ${Number(height)}px; --height: ${Number(height)}px`;
    label.textContent = 'Slide to the end · 滑到最右邊';
    slider.type = 'range';
    slider.value = '0';
    slider.setAttribute('aria-label', label.textContent);
    box.append(label, slider);
    document.querySelector(options.element).replaceChildren(style, box);
    options.getInstance({});

    slider.addEventListener('change', async () => {
      if (Number(slider.value) < 95) {
        slider.value = '0';
        return;
      }
      slider.disabled = true;
      const { captchaResult, bizResult } = await options.captchaVerifyCallback('solved');
      const isGood = captchaResult && bizResult !== false;
      options.onBizResultCallback(isGood);
      box.classList.toggle('good', isGood);
      if (isGood) label.textContent = '✓';
      slider.disabled = isGood;
      if (!isGood) slider.value = '0';
    });
  };
})();
