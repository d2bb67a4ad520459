export { initSdks } from './initSdks';
export { updateAdjustInfo } from './updateAdjustInfo';
export { initAdjust, useAdjust } from './useAdjust';
