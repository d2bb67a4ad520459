/**
 * Whether the log also contains the successful steps of the message database. Must be false in
 * releases.
 */
export const DEBUG_DB_LOGS = false as boolean;
