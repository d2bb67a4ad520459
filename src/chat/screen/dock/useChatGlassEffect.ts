import { chatGlassEffectEnabledAtom, useAtomValue } from '@/core/state';
import { isChatGlassEffectAvailable } from '@/platform/device/chatGlassEffect';

const isAvailable = isChatGlassEffectAvailable();

/** Whether the chat's header and composer float over the list as glass. */
export const useChatGlassEffect = (): boolean =>
  useAtomValue(chatGlassEffectEnabledAtom) && isAvailable;
