/** Adds lines on the normal path of the message store. Off in a release. */
export const DEBUG_DB_LOGS = false as boolean;
