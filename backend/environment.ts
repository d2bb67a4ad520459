import type { BackendOptions } from './context';

const splitAtCommas = (text?: string) => text?.split(',').map((part) => part.trim());

/** Reads the settings from environment variables. README.md describes them. */
export function readOptionsFromEnvironment(env = process.env): BackendOptions {
  return {
    port: env.PORT ? Number(env.PORT) : undefined,
    host: env.HOST,
    dataDir: env.DATA_DIR,
    webDir: env.WEB_DIR,
    aiUrl: env.AI_URL,
    aiKey: env.AI_KEY,
    aiModel: env.AI_MODEL,
    testing: env.BACKEND_TESTING === '1',
    accessTokenSeconds: env.ACCESS_TOKEN_SECONDS ? Number(env.ACCESS_TOKEN_SECONDS) : undefined,
    googleClientIds: splitAtCommas(env.GOOGLE_CLIENT_IDS),
    appleClientIds: splitAtCommas(env.APPLE_CLIENT_IDS),
  };
}
