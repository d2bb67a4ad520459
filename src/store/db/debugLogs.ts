/** Whether to log successful steps of the message store, too. Must be false in releases. */
export const DEBUG_DB_LOGS = false as boolean;
