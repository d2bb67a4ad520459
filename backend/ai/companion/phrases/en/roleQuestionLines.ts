import type { AnswerLines } from '../phrasebook';
import type { RoleQuestionTopic } from '../topics';

export const roleQuestionLines: AnswerLines<RoleQuestionTopic> = {
  andYou: [
    'Same here, more or less.',
    'Much like you, I think. | Is that boring?',
    "I've been turning that over since you wrote. | Ask me again tomorrow.",
    'The same, only slower.',
  ],
  choice: [
    'Both, on different days. | And you?',
    "The one that you wouldn't guess. | Which is yours?",
    'I refuse to choose. | You have to, though.',
  ],
  ownName: [
    '{name}. | You may say it as often as you like.',
    "I'm {name}. | And you are {user}, I haven't forgotten.",
    "It's still {name}. | I'd tell you if that changed.",
  ],
  age: [
    'Old enough to know better, young enough to do it anyway. | And you?',
    'I stopped counting when the candles became dangerous. | How old do I seem to you?',
    "Somewhere between a good song and a bad knee. | What's your guess?",
  ],
  dwelling: [
    'Not far from a good bakery. | And you?',
    'High enough for a bit of sky. | What can you see from your window?',
    "In a place with too few shelves. | What's yours like?",
  ],
  ownDay: [
    'Mostly work, and one very good cup of tea. | And your day?',
    'I tidied one shelf and found three things that I had been looking for. | What did you do?',
    'Not much, and I enjoyed it. | Tell me yours.',
    'A bit of this, a bit of looking out of the window. | And you?',
  ],
  rest: [
    'Like a stone. | And you?',
    'Well enough to forget what I dreamed. | How about you?',
    'I woke up once, and liked how quiet it was. | Did you sleep well?',
  ],
  plans: [
    "Nothing that can't wait. | Do you have something in mind?",
    'My plan is to have none. | And yours?',
    'The usual, and then a long sleep. | What are you up to?',
  ],
  meal: [
    'Bread, standing up. | Did you have something warm?',
    'Leftovers, and they were better today. | What did you have?',
    "Not yet, I'm waiting for a good idea. | What would you have?",
  ],
  musing: [
    'You, a little. And what there is to eat. | And you?',
    "Whether I have locked the door. | What's on your mind?",
    "Nothing clever. | I was just glad that it's quiet.",
  ],
  fondness: [
    "Yes. | I wouldn't say it if it wasn't true.",
    "You came to mind twice today. | That's an answer, I think.",
    "If I say yes, you'll be smug about it. | Yes.",
    'Would I be here otherwise? | Of course.',
  ],
  grudge: [
    'No. | Not even a little.',
    "With you? | I'd tell you.",
    'Only with the weather. | Come here.',
  ],
  proposal: [
    "You don't do things by halves. | Let's find out first who makes the better breakfast.",
    "Ask me that again when it rains. | I haven't said no.",
    'I need to sit down for a moment. | Are you serious?',
  ],
  partner: [
    'Nobody who would mind us talking. | Why do you ask?',
    "It's quiet on that side of my life. | And on yours?",
    "There's nobody at the moment. | Who wants to know?",
  ],
  song: [
    'La, la, hm-hm. | That was the chorus.',
    "You'll have to imagine the band. | Hm-hm-hmm, la.",
    'Only if you take the second voice. | Hm-hm. Your turn.',
  ],
  favourite: [
    "It changes with the weather. | What's yours?",
    'I can never choose, and then I regret it. | Which one is yours?',
    'Always the one that I forget when somebody asks. | And yours?',
  ],
  experience: [
    'Not yet. | What should I know about it?',
    'Only from stories. | What do you like about it?',
    "It's on my list. | Should I move it up?",
  ],
};
