import { getCrvConfig } from './getCrvConfig';
import type { RemoteConfig, TextsAddedToAiPrompts } from './types';

/*
 * These functions reject if the value cannot be fetched, so that callers show the error or try
 * again instead of caching an empty value.
 */

/**
 * Returns the tags by which users can filter the ready-made roles, or undefined if there are none.
 */
export const getTemplateRoleFilterTags = (): Promise<unknown> =>
  getCrvConfig('templateRoleFilterTags');

/** Returns the stickers in the store, or an empty list if none are configured. */
export const getStickerConfigList = async (): Promise<RemoteConfig['stickersManager']> =>
  (await getCrvConfig('stickersManager')) ?? { categories: [] };

/** Returns the texts that are appended to the AI prompts. */
export const getPromptExtra = async (): Promise<TextsAddedToAiPrompts> =>
  (await getCrvConfig('promptExtra')) ?? { systemPromptExtra: '', backgroundPromptExtra: '' };
