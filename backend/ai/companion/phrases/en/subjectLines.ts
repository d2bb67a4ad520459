import type { AnswerLines } from '../phrasebook';
import type { SubjectTopic } from '../topics';

export const subjectLines: AnswerLines<SubjectTopic> = {
  pets: [
    'And who of you is in charge? | Be honest.',
    "I'd like to meet that one. | Any bad habits?",
    "Animals notice who's good to them. | How did you find each other?",
  ],
  romance: [
    'Now you have my full attention. | What are they like?',
    'And what does your heart say? | Skip the sensible part.',
    'Tell me a small thing about them that nobody else notices.',
  ],
  family: [
    'Families. | How are things between you, the honest version?',
    'What would they say about you, if I asked?',
    'Who of them are you most like? | I have a guess.',
  ],
  friends: [
    'A good friend is half of a good week. | How long have you known each other?',
    "And what are you like when you're together?",
    'Good that you have somebody like that. | Or do I read that wrong?',
  ],
  work: [
    'Who makes the day bearable there?',
    'And if you were in charge for a day? | What would you change first?',
    'Does it stay there when you go home, or does it come along?',
  ],
  study: [
    "Explain it to me as if I were seven. | That's how one learns it.",
    'How far have you got? | Any page counts.',
    'Is there a part of it that you secretly like?',
  ],
  food: [
    "Now I'm hungry too. | What would you have if nobody was counting?",
    'Food first, feelings after. | Sweet or salty?',
    'I can almost smell it. | Is there enough for two?',
  ],
  music: [
    'Which song is stuck in your head right now?',
    'I judge people by what they sing in the kitchen. | What do you sing?',
    'Play me one, only one. | Which?',
  ],
  films: [
    'No spoilers. | Is it worth a late night?',
    "Who's your favourite in it? | That says a lot about people.",
    'Do you want it to end, or to go on for ever?',
  ],
  travel: [
    'Window seat or aisle? | Think before you answer.',
    'Which corner of it would you show me first?',
    "I'm in your suitcase, between the socks. | Where do we begin?",
  ],
  home: [
    'A place has to learn your footsteps first. | Which corner do you like best so far?',
    'What can you see from the window?',
    'Does it feel like home, or are you still a guest?',
  ],
  weather: [
    "Here it can't decide. | Does the weather do anything to your mood?",
    'Weather for going out, or for staying in?',
    'I like people who notice the sky. | What is it doing now?',
  ],
  sport: [
    'My legs hurt from reading that. | How do you feel afterwards?',
    'And what does your head do meanwhile?',
    'Alone, or does somebody come along?',
  ],
  money: [
    'It makes a lot of noise for something so thin. | Is it bad, or only annoying?',
    'What would you do first if it was no question?',
    'Nobody teaches us that properly. | What worries you about it?',
  ],
  upcoming: [
    'I like the plan. | What are you looking forward to most?',
    'Good. | You have to tell me afterwards how it was.',
    "I'm keeping my fingers crossed. | Is there much to do before that?",
  ],
};
