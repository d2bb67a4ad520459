import { getAppLanguage } from '@/core/i18n';
import type { AutoSummary, Contact } from '@/model';

/** What the AI model remembers: a summary of the chat, and the last `memoryCount` messages. */
export interface RoleMemorySettings {
  autoSummary: Required<AutoSummary>;
  memoryCount: number;
}

/** The default settings for what the AI model remembers of a chat. */
export const defaultMemoryEnhanceSetting: RoleMemorySettings = {
  autoSummary: {
    enabled: true,
    interval: 50,
    lastSummaryIndex: 0,
    lastSummarizedAt: 0,
    summary: '',
    prompt: '',
  },
  memoryCount: 10,
};

/**
 * Returns the default settings of a new role's chat. Each call returns new objects, so that a
 * change to one role does not affect other roles.
 */
export const getContactDefaultValues = () =>
  ({
    msgRange: [1, 5],
    stickersFrequency: 'sometimes',
    pokeFrequency: 'sometimes',
    momentFrequency: 'sometimes',
    disableActionDescription: false,
    allowTransfer: true,
    tapSuffix: '',
    autoSummary: { ...defaultMemoryEnhanceSetting.autoSummary },
    memoryCount: defaultMemoryEnhanceSetting.memoryCount,
    languageCode: getAppLanguage(),
  }) satisfies Partial<Contact>;
