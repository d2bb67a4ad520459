/*
 * Holds the English building blocks for short street scenes and for confessions, as plain data
 * without logic. A scene has a time, a place, a person and an action, and an aside gives the
 * author's own remark on it. One of each of the first four makes 7 × 9 × 12 × 12 = 9072 different
 * scenes. The parts must fit together in any combination, so a new entry may not depend on a
 * certain partner.
 */
import type { CommunityScenes } from './parseActions';

/**
 * Times and places are complete sentences. A person has no full stop, because the action continues
 * the sentence: "The postman" and "is dancing, without any music." People must be singular to fit
 * "is", and replies say "they" or avoid a pronoun, since anybody may be the one who acts. In
 * `actions`, a blank line separates the blocks, and each block is one action followed by replies
 * that start with "- ". Asides are grouped by author; "@{name}" addresses the role, so the role's
 * own asides do not use it. Leads end with a colon because the confession follows, and their
 * replies must suit any confession.
 */
export const englishCommunityScenes: CommunityScenes = {
  times: [
    'Just after seven.',
    'Lunch break.',
    'Half past four.',
    'A little before midnight.',
    'First light.',
    'Early evening.',
    'Between two showers.',
  ],
  places: [
    'The bus stop by the river.',
    'The stairs of number seven.',
    'The launderette.',
    'The bench under the chestnut tree.',
    'The corner by the bakery.',
    'The little park behind the school.',
    'The footbridge.',
    'The market square.',
    'The tram stop.',
  ],
  people: [
    'A man in a very good suit',
    'A boy with a school bag',
    'An old lady with a suitcase',
    'The postman',
    'A girl in yellow rubber boots',
    'Somebody with a cello',
    'A baker in his apron',
    'A grandfather in a paper crown',
    'A student with three coffees',
    'A woman with a ladder',
    'A young man with a potted plant',
    'A father with a pram',
  ],
  actions: `
is dancing, without any music.
- There is always music. One only has to ask for it.
- Slow or fast? This matters.
- The best evening of my life began like that.

is explaining something important to a pigeon.
- Did the pigeon agree?
- I know that pigeon. It never listens.
- Somebody had to tell it.

is standing in line, although there is no line.
- I would have stood behind them.
- That takes character.
- By now there surely is one.

is waving at every single window.
- I waved back from mine!
- So that is why my curtains are in such a good mood.
- This street needed that.

is carrying a chair home and sits down on it every ten steps.
- This is the only right way to own a chair.
- I want to grow old like that.
- Ten steps? I would need it after six.

is looking for a lost glove and has found four others.
- One of them may be mine. The green one?
- The glove will come back when it is ready.
- Four is a very good day.

is reading the last page of a letter again and again, and smiling.
- Good news, then.
- Now I want to write to somebody.
- Nobody smiles like that at a bill.

is sharing an umbrella with somebody they have clearly only just met.
- And so it begins.
- My parents met like that. It was not even raining.
- I hope it rains until Sunday.

is practising a speech, and by now all of us know it by heart.
- The one for the wedding? I cried.
- The second part is still too long.
- We will all be there and clap in the right places.

is having cake for breakfast and does not look sorry at all.
- Nor should they.
- What kind of cake? This is not a detail.
- That is what I call leadership.

is drawing the whole street on one paper napkin.
- Am I on it?
- I hope that my window is open on it.
- Keep the napkin. One day it will hang in a museum.

is singing the right song with all the wrong words.
- The wrong words are better.
- Which song? I have to know before tonight.
- I sang along. Now I know them wrong, too.
`,
  asides: {
    june: [
      'I have sent a free coffee in that direction.',
      '@{name} you would have stopped, too.',
      'I will be telling this over the counter all week.',
    ],
    otto: [
      'By my watch it took two minutes. They were good ones.',
      'In my day we did the same, only slower.',
      '@{name} this is why I never look at a phone.',
    ],
    pia: [
      'This was not on my timetable.',
      '@{name} I need you to see this.',
      'I was going to study. I regret nothing.',
    ],
    ravi: [
      'I braked for it. Twice.',
      'Best stop of the whole round.',
      '@{name} your parcel is late, and now you know why.',
    ],
    mei: [
      'I handed over a daisy, as a prize.',
      'Some days this street waters itself.',
      '@{name} there is a flower in my shop with your name on it.',
    ],
    leo: [
      'I went down four floors for a better view.',
      '@{name} come to the window next time.',
      'And they say that nothing ever happens here.',
    ],
    dora: [
      'At my age one claps at such things. So I clapped.',
      '@{name} wear something warm when you go and look.',
      'I have sent out an invitation to soup.',
    ],
    sam: [
      'Tomorrow my class will write about it.',
      'Full marks from me.',
      '@{name} you would have been the first to giggle.',
    ],
    role: [
      'I stayed until it was over.',
      'I cannot say why, but it made my day better.',
      'I wanted to tell somebody, so now I am telling all of you.',
    ],
  },
  confessions: {
    leads: [
      'For everybody who has just moved here:',
      'Since people keep asking:',
      'A small fact about me, free of charge:',
      'Something that I never put on a form:',
      'If anybody writes a book about this street, this belongs in it:',
      "Today's confession:",
      'To be read in a whisper:',
    ],
    replies: [
      'And you only tell us now?',
      'I knew it. I told everybody.',
      'That explains the light at night.',
      'This is my favourite fact today.',
      'More of these, please.',
      'I want to hear the long version. I will bring cake.',
      'I see you with new eyes now. In a good way.',
      'Written down, for the history of this street.',
    ],
  },
};
