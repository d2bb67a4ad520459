import { isLiquidGlassAvailable } from 'expo-glass-effect';

/** Whether the system supports the Liquid Glass effect. Only newer versions of iOS do. */
export const isChatGlassEffectAvailable = (): boolean => isLiquidGlassAvailable();
