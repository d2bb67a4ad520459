import { requireOptionalNativeModule } from 'expo';

interface BuiltInConfig {
  updates?: { url?: string; requestHeaders?: Record<string, string> };
  extra?: { areUpdatesSigned?: boolean };
}

/** Android provides the configuration as JSON text, and iOS as an object. */
const manifest = requireOptionalNativeModule<{ manifest?: string | BuiltInConfig | null }>(
  'ExponentConstants',
)?.manifest;

/**
 * The app configuration of the installed build. Do not use `Constants.expoConfig` for updates,
 * because it can come from a downloaded update. A wrong value in that update could turn off all
 * further updates.
 */
export const builtInConfig: BuiltInConfig =
  // The cast is safe, because the build writes this text.
  typeof manifest === 'string' ? (JSON.parse(manifest) as BuiltInConfig) : (manifest ?? {});
