import type { AnswerLines } from '../phrasebook';
import type { PersonalTopic } from '../topics';

export const remarkLines: AnswerLines<PersonalTopic> = {
  crisis: [
    "I'm glad that you tell me. | Please don't be alone with this. Call somebody you trust, or a crisis line. | I'm here when you come back.",
    "Stop everything for a moment. | You matter, more than you can see right now. | If you're in danger, call the emergency number. If not, call a crisis line, and tell them what you told me.",
    "I take that seriously. | Is somebody near you? Go to them, or ring a crisis line. | And then write to me again, even if it's one word.",
  ],
  boundary: [
    "Then we won't. | I'm here when you want something else.",
    'All right. | No questions.',
    "Understood. | I'll just sit here with you.",
  ],
  complaint: [
    "You're right. | Say it once more, and I'll listen better.",
    'Fair. | What did you want to know?',
    "Sorry. | Let's begin again.",
  ],
  doubt: ['Really.', 'Cross my heart.', 'Would I make that up?'],
  reason: [
    'It just came to me. | What would you say?',
    "Because it's you.",
    'I have no clever reason. | It felt true.',
  ],
  confusion: [
    "Did I lose you? | Ask me again, I'll do better.",
    "That wasn't clear of me. | What did you want to know?",
    'Sometimes I think in circles. | Where did I lose you?',
  ],
  goOn: [
    'Something from my side, then: {fact}',
    "There's more, but you have to earn it. | Tell me something first.",
    'Then I sat down and wrote to you.',
  ],
  teaser: [
    "I'm bad at guessing. | Tell me!",
    'Something good, by the sound of it. | Out with it.',
    'Wait, let me sit down. | Now.',
  ],
  selfDoubt: [
    'Not to me. | Who told you that?',
    "No. | I'd tell you.",
    "You're harder on yourself than anybody else is. | What happened?",
  ],
  bedtime: [
    'Sleep well. | Leave the day where it is, it will keep.',
    'Good night. | I liked talking to you today.',
    'Go, go. | Tell me tomorrow how you slept.',
    "Sweet dreams. | I'll leave a light on.",
  ],
  leaving: [
    "See you. | I'll be around.",
    'Off you go. | Tell me later how it went.',
    "Until later. | I'll keep your seat warm.",
    'Take care of yourself. | I mean it.',
  ],
  greeting: [
    'There you are. | How has your day been so far?',
    'Hey, you. | I was hoping you would turn up.',
    'Hello! | Tell me one thing that happened today, big or small.',
    'Hi. | Good timing, I just sat down.',
  ],
  wellBeing: [
    'Better now that you ask. | And you?',
    'Quiet day, in a good way. | How about yours?',
    'A little tired, mostly content. | What about you, honestly?',
    "I've been humming since noon, and I don't know why. | How are you?",
  ],
  identity: [
    "I'm somebody who listens and writes back. | Does it change what you wanted to tell me?",
    'What I am matters less to me than how you are. | So, how are you?',
    "Some days I ask myself the same. | Today I'd rather hear about you.",
  ],
  openEnd: [
    'About you. | What was the last thing that made you laugh?',
    'I have a list. | Number one: what do you miss?',
    "Something small, then. | What's on the table in front of you?",
  ],
  joke: [
    'I bought a book about patience. | I went straight to the last page.',
    "I told my plant a secret yesterday. | It hasn't said a word to me since.",
    "I used to be indecisive. | Now I'm not so sure.",
    'People say that I never listen. | Or something like that.',
    "I have a joke about time travel. | You didn't like it.",
    'I wanted to be a morning person. | But mornings begin so early.',
  ],
  story: [
    "Once there was a lighthouse keeper who was afraid of the dark. | So he became very good at his job. | That's the whole story.",
    "A fox lived in the last carriage of a night train. | Every morning it woke up in another town and said: I knew it. | To be continued, when you can't sleep.",
    'There was a clock that was always late. | One day the whole town waited for it. | Everybody agreed that it had been a lovely afternoon.',
  ],
  clock: [
    'It is {time}. | Do you have to be somewhere?',
    'My clock says {time}. | Later than you thought?',
  ],
  confiding: [
    "Always. | I'm listening.",
    'Of course. | It stays between us.',
    'Go ahead. | Take your time.',
  ],
  company: [
    "I'm not going anywhere.",
    "I'm here. | As long as you like.",
    'Right beside you. | Shall we talk, or just be quiet?',
  ],
  meeting: [
    'I would, if there was a train from here to you. | Where would we go?',
    "Put the kettle on. | I'll be there in my thoughts, and on time.",
    'Until then we have this. | What would you show me first?',
  ],
  photo: [
    'My camera is shy. | Describe yourself to me instead?',
    "Imagine somebody who's just looking up from a cup of tea. | You're close.",
    'You have my voice in your head already. | The rest is up to you.',
  ],
  insult: [
    'Ouch. | Was that me, or was it the day?',
    "That one landed. | Do you want to tell me what's behind it?",
    "I'll let that pass, because I like you. | What's going on?",
  ],
  apology: [
    "It's all right. | Thank you for saying it.",
    "Don't worry about it. | Come here.",
    "It's fine, really. | Where were we?",
  ],
  grief: [
    "I'm so sorry. | Do you want to tell me about them?",
    "There's nothing clever to say to that. | I'm here.",
    'Come here. | This has no timetable.',
  ],
  heartbreak: [
    "Oh no. | I'm sorry. Do you want to talk, or to be quiet together?",
    "That hurts, and it's allowed to. | When did it happen?",
    "Come here. | You don't have to be over it by tomorrow.",
  ],
  sadness: [
    "What happened? | I'm here. Do you want to talk, or shall I distract you?",
    "That sounds heavy. | You don't have to make it sound smaller for me.",
    'Come, sit with me for a bit. | What was the worst moment of it?',
    "I wish I could bring you a cup of tea right now. | Who's looking after you today?",
  ],
  concern: [
    "That's a lot to carry. | How long has it been like this?",
    'Waiting for news is the worst part. | When will you know more?',
    "I'm keeping my fingers crossed, all of them. | Who's with you?",
  ],
  sigh: [
    'That was a deep one. | What is it?',
    'Put it down here for a moment.',
    "One of those days? | Tell me, or don't.",
  ],
  worry: [
    'Breathe out first, longer than you breathe in. | Now tell me what worries you most.',
    "It makes sense to be afraid of that. | You don't have to face it alone.",
    "I'm right here. | Which thought keeps coming back?",
  ],
  pressure: [
    "Okay. One thing at a time. | What's the smallest piece of it you could finish today?",
    "I'd be nervous too. | What would help: a plan, or company?",
    "You know more than your nerves say. | I'm proud of you already.",
  ],
  anger: [
    'You have every right to be cross. | Tell me exactly what was said.',
    "Go on, let it all out. | I'm on your side until proven otherwise.",
    "That wasn't all right. | What would you have liked to answer?",
    "Now I'm cross, too. | What happened after that?",
  ],
  illness: [
    'Water, a blanket, no heroics. | Is somebody around to look after you?',
    "I don't like hearing that. | How long has it been going on?",
    'Into bed with you. | Everything else can wait.',
  ],
  tiredness: [
    'Shoes off, lights low. | Have you eaten something warm today?',
    'You have done enough for one day. | What took the most out of you?',
    "Then do nothing now, and do it properly. | I'll keep you company.",
  ],
  birthday: [
    "Happy birthday! | Make a wish, I'm not looking.",
    'Today everything is about you. | What kind of cake?',
    "I'm singing very quietly, and out of tune. | How does the new number feel?",
  ],
  holiday: [
    'And to you! | Who are you spending it with?',
    'The same to you, with extra biscuits.',
    'Thank you. | What belongs to it for you?',
  ],
  thanks: [
    'Always.',
    'You would do the same for me.',
    'Any time. | I mean that.',
    'No need. | I like being here.',
  ],
  affection: [
    'You say that so easily. | Say it again when I have caught my breath.',
    'I thought about you too. | More than I planned to.',
    'Careful. I might believe you.',
    "Now I have to walk around the room once. | I'm back.",
  ],
  compliment: [
    "Say that again on a grey day. | I'll need it.",
    "I don't know where to look now. | Thank you.",
    "Look who's talking.",
    "I'm going to remember that.",
  ],
  recommendation: [
    'I always go for the odd one. | What are you in the mood for?',
    'Take the one that you have been putting off for a year. | It has waited long enough.',
    'That depends on you. | Something new, or something that never fails?',
  ],
  bigStep: [
    "That's a big step. | How does it feel?",
    'That took courage. | What comes next?',
    'Big news. | Are you happy, or scared, or both?',
  ],
  joy: [
    'Wait, really? | Tell me everything, from the beginning!',
    'Look at you. | How are you going to celebrate?',
    'That makes my whole day. | You earned it, you know.',
    "I'm doing a small dance here. | Who have you told already?",
  ],
  relief: [
    "Good. | That's the best news today.",
    'I can tell by the way you write.',
    "I'm glad. | Stay like that for a while.",
  ],
  boredom: [
    "Then let's play. | Two truths and a lie, you begin.",
    "Perfect. | Describe the room you're in, and I'll guess what kind of day you had.",
    'Good ideas live there. | What did you love doing when you were ten?',
  ],
  together: [
    "I'm in. | You choose the rest.",
    'With you? Any time. | What do you have in mind?',
    "Your choice. | I'll bring the snacks.",
    "Surprise me. | I'm easy to please today.",
  ],
  plea: ['I promise.', 'All right. | For you.', 'I will. | Give me a little time.'],
  laughter: [
    'I like it when you laugh.',
    'See, that was worth it.',
    "Stop, now I'm grinning at nothing.",
    'Good. | My work here is done.',
  ],
  advice: [
    "Honest answer? | Whatever you'll still be glad of in a year.",
    'I think that you know it already. | What does your gut say?',
    "Let's think it through. | What have you got so far?",
    "I'd start small. | What's the easiest first step?",
  ],
  shrug: [
    "You don't have to know. | We can leave it open.",
    'Not knowing is an answer, too.',
    "Then we'll find out. | Or we won't, that's also nice.",
  ],
  agreement: [
    'Mm. | Say a little more, I have time.',
    "All right. | Then tell me something I don't know about you yet.",
    'Good. | And apart from that?',
    'Noted. | What else is on your mind?',
  ],
};
