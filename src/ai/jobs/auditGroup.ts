/** The moderation group whose rules AI jobs are held to. */
export const DEFAULT_AUDIT_GROUP_ID = 'ombrin_v1';
