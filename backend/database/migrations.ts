/** Matches texts with the name of an uploaded file, which begins with 32 hexadecimal digits. */
export const UPLOADED_FILE_GLOB_SQL = `GLOB '*${'[0-9a-f]'.repeat(32)}.*'`;

/** Each migration runs once, in this order. Never change a migration: add a new one at the end. */
export const migrations = [
  `
  CREATE TABLE users (
    id TEXT PRIMARY KEY,
    email TEXT UNIQUE,
    phone TEXT UNIQUE,
    google_id TEXT UNIQUE,
    apple_id TEXT UNIQUE,
    profile TEXT NOT NULL DEFAULT '{}',
    creator TEXT NOT NULL DEFAULT '{}',
    memory_imported INTEGER NOT NULL DEFAULT 0,
    chats_imported INTEGER NOT NULL DEFAULT 0,
    created_at INTEGER NOT NULL,
    -- When the cancelled account will be deleted.
    ends_at INTEGER
  ) STRICT;

  CREATE TABLE sign_in_codes (
    address TEXT PRIMARY KEY,
    code_hash TEXT NOT NULL,
    expires_at INTEGER NOT NULL,
    tries INTEGER NOT NULL DEFAULT 0
  ) STRICT;

  CREATE TABLE sessions (
    id INTEGER PRIMARY KEY,
    user_id TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
    access_hash TEXT NOT NULL UNIQUE,
    access_expires_at INTEGER NOT NULL,
    refresh_hash TEXT NOT NULL UNIQUE,
    -- The previous tokens, which requests that are in flight may still use.
    previous_access_hash TEXT,
    previous_access_expires_at INTEGER,
    previous_refresh_hash TEXT
  ) STRICT;
  CREATE INDEX sessions_previous_access ON sessions (previous_access_hash);
  CREATE INDEX sessions_previous_refresh ON sessions (previous_refresh_hash);

  CREATE TABLE one_time_tokens (
    hash TEXT PRIMARY KEY,
    user_id TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
    purpose TEXT NOT NULL,
    expires_at INTEGER NOT NULL
  ) STRICT;

  CREATE TABLE bots (
    id TEXT PRIMARY KEY,
    owner_id TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
    client_bot_id TEXT,
    template_id TEXT,
    record TEXT NOT NULL,
    version INTEGER NOT NULL DEFAULT 1,
    is_public INTEGER NOT NULL DEFAULT 0,
    chat_rounds INTEGER NOT NULL DEFAULT 0,
    pinned_at INTEGER,
    deleted INTEGER NOT NULL DEFAULT 0,
    created_at INTEGER NOT NULL
  ) STRICT;
  CREATE INDEX bots_owner ON bots (owner_id, created_at);
  CREATE UNIQUE INDEX bots_client_id ON bots (owner_id, client_bot_id) WHERE deleted = 0;

  CREATE TABLE conversations (
    cid TEXT PRIMARY KEY,
    user_id TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
    type TEXT NOT NULL DEFAULT 'PRIVATE',
    bot_id TEXT UNIQUE REFERENCES bots ON DELETE CASCADE,
    personalization TEXT NOT NULL DEFAULT '{}',
    created_at INTEGER NOT NULL,
    clear_messages_ts INTEGER,
    -- Id of the last message that was cleared. It and all earlier ones are hidden.
    cleared_up_to INTEGER NOT NULL DEFAULT 0
  ) STRICT;
  CREATE INDEX conversations_user ON conversations (user_id);

  CREATE TABLE messages (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    cid TEXT NOT NULL REFERENCES conversations ON DELETE CASCADE,
    client_message_id TEXT NOT NULL,
    client_message_ts INTEGER NOT NULL,
    sender_id TEXT NOT NULL,
    sender_type TEXT NOT NULL,
    blocked_when_sent INTEGER NOT NULL DEFAULT 0,
    content TEXT NOT NULL,
    quoted_client_message_id TEXT,
    is_recalled INTEGER NOT NULL DEFAULT 0,
    is_peeked INTEGER NOT NULL DEFAULT 0,
    UNIQUE (cid, client_message_id)
  ) STRICT;
  CREATE INDEX messages_page ON messages (cid, client_message_ts, id);

  CREATE TABLE favorites (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    user_id TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
    message_id INTEGER NOT NULL UNIQUE REFERENCES messages ON DELETE CASCADE
  ) STRICT;
  CREATE INDEX favorites_user ON favorites (user_id, id);

  CREATE TABLE memories (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    cid TEXT NOT NULL REFERENCES conversations ON DELETE CASCADE,
    member_id TEXT NOT NULL,
    client_memory_id TEXT NOT NULL,
    client_memory_ts INTEGER NOT NULL,
    content TEXT NOT NULL,
    UNIQUE (cid, client_memory_id)
  ) STRICT;
  CREATE INDEX memories_page ON memories (cid, client_memory_ts, id);

  CREATE TABLE ai_jobs (
    id TEXT PRIMARY KEY,
    user_id TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
    status TEXT NOT NULL DEFAULT 'pending',
    completion TEXT,
    error TEXT,
    created_at INTEGER NOT NULL
  ) STRICT;

  CREATE TABLE files (
    key TEXT PRIMARY KEY,
    user_id TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
    hash TEXT NOT NULL,
    size INTEGER NOT NULL,
    -- When the file was registered as a backup.
    backup_at INTEGER
  ) STRICT;
  CREATE INDEX files_user ON files (user_id, backup_at);

  -- A user's balance is the sum of their bills.
  CREATE TABLE bills (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    user_id TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
    title TEXT NOT NULL,
    amount INTEGER NOT NULL,
    created_at INTEGER NOT NULL
  ) STRICT;
  CREATE INDEX bills_user ON bills (user_id, id);

  CREATE TABLE red_packets (
    id TEXT PRIMARY KEY,
    user_id TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
    activity_id TEXT NOT NULL,
    record TEXT NOT NULL,
    created_at INTEGER NOT NULL,
    claimed_at INTEGER
  ) STRICT;
  CREATE INDEX red_packets_user ON red_packets (user_id, created_at);

  CREATE TABLE check_ins (
    user_id TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
    campaign TEXT NOT NULL,
    day TEXT NOT NULL,
    PRIMARY KEY (user_id, campaign, day)
  ) STRICT;

  CREATE TABLE stickers (
    user_id TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
    id TEXT NOT NULL,
    name TEXT NOT NULL,
    image TEXT NOT NULL,
    -- "official" if the row stands for a whole category of the sticker store, with the category's id.
    source TEXT,
    created_at INTEGER NOT NULL,
    PRIMARY KEY (user_id, id)
  ) STRICT;
  `,

  `
  CREATE TABLE gift_orders (
    id TEXT PRIMARY KEY,
    user_id TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
    -- Chosen by the app, so that a repeated request is not charged again.
    idempotency_key TEXT NOT NULL,
    created_at INTEGER NOT NULL,
    UNIQUE (user_id, idempotency_key)
  ) STRICT;

  -- One row for each gift, even if several were bought at once.
  CREATE TABLE cabinet_entries (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    order_id TEXT NOT NULL REFERENCES gift_orders ON DELETE CASCADE,
    user_id TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
    bot_id TEXT NOT NULL REFERENCES bots ON DELETE CASCADE,
    product_code TEXT NOT NULL,
    gifted_at INTEGER NOT NULL,
    heart_voice_text TEXT NOT NULL,
    audio_key TEXT,
    audio_duration REAL
  ) STRICT;
  CREATE INDEX cabinet_entries_page ON cabinet_entries (bot_id, id);
  CREATE INDEX cabinet_entries_order ON cabinet_entries (order_id, id);
  CREATE INDEX cabinet_entries_sold ON cabinet_entries (product_code, user_id, gifted_at);
  `,

  `
  -- Amounts that expire. They are part of the balance.
  CREATE TABLE timed_grants (
    id INTEGER PRIMARY KEY,
    user_id TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
    amount INTEGER NOT NULL,
    expires_at INTEGER NOT NULL
  ) STRICT;
  CREATE INDEX timed_grants_user ON timed_grants (user_id, expires_at);

  -- How much of them each bill has used. Deleting the bill returns the amount.
  CREATE TABLE timed_spending (
    grant_id INTEGER NOT NULL REFERENCES timed_grants ON DELETE CASCADE,
    bill_id INTEGER NOT NULL REFERENCES bills ON DELETE CASCADE,
    amount INTEGER NOT NULL,
    PRIMARY KEY (grant_id, bill_id)
  ) STRICT;
  CREATE INDEX timed_spending_bill ON timed_spending (bill_id);

  CREATE TABLE call_minutes (
    id INTEGER PRIMARY KEY,
    user_id TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
    minutes INTEGER NOT NULL,
    created_at INTEGER NOT NULL
  ) STRICT;
  CREATE INDEX call_minutes_user ON call_minutes (user_id);

  CREATE TABLE invite_codes (
    user_id TEXT PRIMARY KEY REFERENCES users ON DELETE CASCADE,
    code TEXT NOT NULL UNIQUE
  ) STRICT;

  -- Each user can use one invite code in total, even if the inviter's account is deleted.
  CREATE TABLE invitations (
    invitee_id TEXT PRIMARY KEY REFERENCES users ON DELETE CASCADE,
    inviter_id TEXT NOT NULL,
    created_at INTEGER NOT NULL
  ) STRICT;
  CREATE INDEX invitations_inviter ON invitations (inviter_id);
  `,

  `
  -- Users who were rewarded for reporting where they heard of the app.
  CREATE TABLE welcome_rewards (
    user_id TEXT PRIMARY KEY REFERENCES users ON DELETE CASCADE
  ) STRICT;

  -- The file's name on the device that sent it.
  ALTER TABLE files ADD COLUMN name TEXT NOT NULL DEFAULT '';

  -- Voices that users have created from a recording.
  CREATE TABLE cloned_voices (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    user_id TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
    file_key TEXT NOT NULL REFERENCES files ON DELETE CASCADE,
    created_at INTEGER NOT NULL,
    -- NULL until the user saves the voice.
    title TEXT
  ) STRICT;
  CREATE INDEX cloned_voices_user ON cloned_voices (user_id, id);
  `,

  `
  -- JSON with the moderation status and restrictions of a role, unless they are the defaults.
  ALTER TABLE bots ADD COLUMN standing TEXT NOT NULL DEFAULT '{}';
  `,

  `
  -- The charge for the job, which is refunded if the job fails.
  ALTER TABLE ai_jobs ADD COLUMN bill_id INTEGER;
  `,

  `
  -- Only used by groups.
  ALTER TABLE conversations ADD COLUMN name TEXT;
  ALTER TABLE conversations ADD COLUMN avatar TEXT;
  ALTER TABLE conversations ADD COLUMN updated_at INTEGER;
  ALTER TABLE conversations ADD COLUMN dismissed INTEGER NOT NULL DEFAULT 0;

  -- All roles that have joined a group, in that order, including deleted roles.
  CREATE TABLE group_members (
    id INTEGER PRIMARY KEY,
    cid TEXT NOT NULL REFERENCES conversations ON DELETE CASCADE,
    bot_id TEXT NOT NULL REFERENCES bots ON DELETE CASCADE,
    UNIQUE (cid, bot_id)
  ) STRICT;

  -- The reason why moderation refused the job, if the app has a message for it.
  ALTER TABLE ai_jobs ADD COLUMN reject_warning TEXT;
  `,

  `
  -- The communities in which a role and its neighbours post.
  CREATE TABLE communities (
    bot_id TEXT PRIMARY KEY REFERENCES bots ON DELETE CASCADE,
    status TEXT NOT NULL DEFAULT 'UNINITIALIZED',
    settings TEXT NOT NULL DEFAULT '{"autoRefreshBotPosts":true,"autoRefreshNpcPosts":true}',
    -- 1 once the first posts, which are free, exist.
    has_begun INTEGER NOT NULL DEFAULT 0
  ) STRICT;

  CREATE TABLE community_posts (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    bot_id TEXT NOT NULL REFERENCES bots ON DELETE CASCADE,
    author TEXT NOT NULL,
    author_name TEXT NOT NULL,
    text TEXT NOT NULL,
    created_at INTEGER NOT NULL,
    likes INTEGER NOT NULL,
    onlookers INTEGER NOT NULL,
    liked INTEGER NOT NULL DEFAULT 0,
    favorited INTEGER NOT NULL DEFAULT 0,
    hidden INTEGER NOT NULL DEFAULT 0
  ) STRICT;
  CREATE INDEX community_posts_page ON community_posts (bot_id, id);

  CREATE TABLE community_comments (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    post_id INTEGER NOT NULL REFERENCES community_posts ON DELETE CASCADE,
    author TEXT NOT NULL,
    author_name TEXT NOT NULL,
    text TEXT NOT NULL,
    created_at INTEGER NOT NULL,
    hidden INTEGER NOT NULL DEFAULT 0
  ) STRICT;
  CREATE INDEX community_comments_page ON community_comments (post_id, id);
  `,

  `
  -- Used free minutes. Used minutes that were bought are negative rows of "call_minutes".
  CREATE TABLE free_call_minutes (
    user_id TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
    day TEXT NOT NULL,
    used INTEGER NOT NULL,
    PRIMARY KEY (user_id, day)
  ) STRICT;
  `,

  `
  -- From now on, a job keeps its bill until the app has fetched the result.
  UPDATE ai_jobs SET bill_id = NULL WHERE status <> 'pending';
  CREATE INDEX ai_jobs_bill ON ai_jobs (bill_id) WHERE bill_id IS NOT NULL;
  `,

  `
  -- Automatic posts cost money, so they are now off by default.
  CREATE TABLE quiet_communities (
    bot_id TEXT PRIMARY KEY REFERENCES bots ON DELETE CASCADE,
    status TEXT NOT NULL DEFAULT 'UNINITIALIZED',
    settings TEXT NOT NULL DEFAULT '{"autoRefreshBotPosts":false,"autoRefreshNpcPosts":false}',
    -- 1 once the first posts, which are free, exist.
    has_begun INTEGER NOT NULL DEFAULT 0
  ) STRICT;
  INSERT INTO quiet_communities
    SELECT bot_id, status, replace(settings, 'true', 'false'), has_begun FROM communities
    WHERE settings = '{"autoRefreshBotPosts":true,"autoRefreshNpcPosts":true}';
  INSERT OR IGNORE INTO quiet_communities
    SELECT bot_id, status, settings, has_begun FROM communities;
  DROP TABLE communities;
  ALTER TABLE quiet_communities RENAME TO communities;
  `,

  `
  -- The request of a running job, so that a restarted server can repeat it.
  ALTER TABLE ai_jobs ADD COLUMN request TEXT;

  -- Speeds up the search for references to files, which few messages contain.
  CREATE INDEX messages_files ON messages (id) WHERE content ${UPLOADED_FILE_GLOB_SQL};
  `,
];
