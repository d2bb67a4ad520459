type Five = [string, string, string, string, string];

/**
 * What roles say to one another in a group, beside their answers to the user. "{name}" is the role
 * that is spoken to or about, "|" parts one sentence from the next. All languages say the same in
 * the same place: translations rely on it.
 */
export interface GroupLines {
  /** Joins what others have said to the user. */
  add: Five;
  /** The same, to somebody who has a hard time. */
  support: Five;
  /** Another role has asked the user something, and what that one says to it. */
  asked: Five;
  toAsked: Five;
  /** Says to the user, whom another role has asked something, that it listens too. */
  attend: Five;
  /** Another role has found kind words, and what that one says to it. */
  agree: Five;
  toAgree: Five;
  /** Another role has shone, and what that one says to it. */
  tease: Five;
  toTease: Five;
  /** Ends the talk: gives the word to the user, whom {name} has asked something. */
  closeAsked: Five;
  closeGently: Five;
  closeLightly: Five;
  /** The user wants to know something that the role has no answer to. */
  evade: Five;
  /** The user has answered the role's question in a word. */
  heard: Five;
  /** The user has told something about themselves. */
  learned: Five;
  /** The first words in a new group, those of the next ones, and the last. */
  arrive: Five;
  meet: Five;
  settle: Five;
}
