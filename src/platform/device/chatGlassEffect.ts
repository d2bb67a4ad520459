import { isLiquidGlassAvailable } from 'expo-glass-effect';

/** Whether chats can have the system's glass look, which only newer iPhones draw. */
export const isChatGlassEffectAvailable = (): boolean => isLiquidGlassAvailable();
