/** The numbers that tune how roles behave. */
export const AI_BEHAVIOR_CONFIG = {
  /** Every so many replies the role also thinks and reflects. */
  THINKING_INTERVAL: 3,
  /** Characters of memory text in one prompt. */
  MEMORY_MAX_LENGTH: 500,
  /** Older moments do not enter a prompt. */
  MOMENT_RECENT_DAYS: 3,
  /** Moments of each side in one prompt. */
  MOMENT_MAX_COUNT: 5,
  /** Stickers offered in one prompt. */
  STICKER_RANDOM_COUNT: 10,
  /** How likely a prompt offers an action, by the role's frequency setting. */
  RANDOM_FILTER: {
    STICKER_ALWAYS: 1,
    STICKER_SOMETIMES: 0.3,
    TAP_ALWAYS: 1,
    TAP_SOMETIMES: 0.1,
  },
  /** What one role may do in a day. */
  RATE_LIMIT: {
    TRANSFER_DAILY: 20,
    TAP_DAILY: 10,
    RECALLED_DAILY: 1,
    WX_POST_DAILY: 3,
  },
  /** Least scores, out of 10. */
  SCORE_THRESHOLDS: {
    BAN_EXECUTE: 9,
    MEMORY_WRITE: 6,
  },
  DRAFT_POOL: {
    MAX_CAPACITY: 5,
    EXPIRY_HOURS: 12,
    /** A draft this good is published at once. */
    DIRECT_PUBLISH_SCORE: 7,
    /** The best draft of a full pool is published from this score on. */
    MIN_PUBLISH_SCORE: 5,
    DIRECT_PUBLISH_SCORE_ALWAYS: 6,
    MIN_PUBLISH_SCORE_ALWAYS: 4,
  },
  /** How likely a thinking turn must bring a memory and a moment draft. */
  WX_POST_FREQUENCY: {
    ALWAYS: 0.48,
    SOMETIMES: 0.16,
  },
} as const;
