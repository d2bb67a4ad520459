import { getDefaultLanguageCode } from '@/core/i18n';
import type { AutoSummary, Contact } from '@/model';

export interface MemoryEnhanceSetting {
  autoSummary: Required<AutoSummary>;
  memoryCount: number;
}

export const defaultMemoryEnhanceSetting: MemoryEnhanceSetting = {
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

/** Returns the default settings of a new role's chat. Each call returns new objects. */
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
    languageCode: getDefaultLanguageCode(),
  }) satisfies Partial<Contact>;
