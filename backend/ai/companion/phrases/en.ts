import { swapWords } from './phrasebook';
import type { Phrasebook } from './phrasebook';

/** "You" is "I" where a clause begins, and "me" elsewhere. */
const fromYou = (before: string) =>
  /(^|[,.;:]|\b(and|but|or|because|when|that|if|while|so|what|where|how|than|until|think|know))\s*$/i.test(
    before,
  )
    ? 'I'
    : 'me';

export const en: Phrasebook = {
  comma: ', ',
  topics: [
    [
      /\b(good ?night|bye|see you|talk later|going to (bed|sleep)|off to bed)\b/i,
      [
        'Sleep well. | Leave the day where it is, it will keep.',
        'Good night. | I liked talking to you today.',
        'Go, go. | Tell me tomorrow how you slept.',
      ],
    ],
    [
      /^(hi|hello|hey|hiya|good (morning|afternoon|evening))\b[^?]{0,12}$/i,
      [
        'There you are. | How has your day been so far?',
        'Hey, you. | I was hoping you would turn up.',
        'Hello! | Tell me one thing that happened today, big or small.',
        'Hi. | Good timing, I just sat down.',
      ],
    ],
    [
      /how are you|how('s| is| was) (it going|your day|life)|what('s| are) you (all |guys )?(up to|doing)/i,
      [
        'Better now that you ask. | {fact} | And you?',
        'Quiet day, in a good way. | How about yours?',
        'A little tired, mostly content. | What about you, honestly?',
      ],
    ],
    [
      /\b(tell me a joke|make me laugh|something funny)\b/i,
      [
        'I bought a book about patience. | I went straight to the last page.',
        'I told my plant a secret yesterday. | It has not said a word to me since.',
        'I used to be indecisive. | Now I am not so sure.',
      ],
    ],
    [
      /\b(thanks|thank you|thx)\b/i,
      ['Always.', 'You would do the same for me.', 'Any time. | I mean that.'],
    ],
    [
      /\b(love|miss(ed)?|like) you\b/i,
      [
        'You say that so easily. | Say it again when I have caught my breath.',
        'I thought about you too. | More than I planned to.',
        'Careful. I might believe you.',
      ],
    ],
    [
      /\b(sorry|apologi[sz]e|my fault)\b/i,
      ['It is all right. | Thank you for saying it.', 'Forgiven. | Come here.'],
    ],
    [
      /\b(died|funeral|passed away|sad|cry(ing)?|cried|lonely|alone|hurts?|awful|terrible|bad day|heartbroken|upset|depressed)\b/i,
      [
        'Oh. | I am here. Do you want to tell me what happened, or shall I distract you?',
        'That sounds heavy. | You do not have to make it sound smaller for me.',
        'Come, sit with me for a bit. | What was the worst moment of it?',
      ],
    ],
    [
      /\b(stress(ed|ful)?|anxious|anxiety|worried|nervous|scared|afraid|(?<!\b(passed|got)\b.*)(exam|deadline|interview))\b/i,
      [
        'Okay. One thing at a time. | What is the smallest piece of it you could finish tonight?',
        'Breathe out first, longer than you breathe in. | Now tell me what worries you most.',
        'I would be nervous too. | What would help: a plan, or company?',
      ],
    ],
    [
      /\b(tired|exhausted|sleepy|worn out|long day|can't sleep)\b/i,
      [
        'Shoes off, lights low. | Have you eaten something warm today?',
        'You have done enough for one day. | What took the most out of you?',
      ],
    ],
    [
      /\b(sick|ill|headache|fever|a cold|pain)\b/i,
      [
        'Water, a blanket, no heroics. | Is somebody around to look after you?',
        'I do not like hearing that. | How long has it been going on?',
      ],
    ],
    [
      /\b(angry|furious|annoy(ed|ing)|hate|unfair|rude)\b/i,
      [
        'You have every right to be cross. | Tell me exactly what was said.',
        'Go on, let it all out. | I am on your side until proven otherwise.',
      ],
    ],
    [
      /\b(happy|great news|good news|excited|passed|promot(ed|ion)|finally|i won|yay)\b/i,
      [
        'Wait, really? | Tell me everything, from the beginning!',
        'Look at you. | How are you going to celebrate?',
        'That makes my whole evening. | You earned it, you know.',
      ],
    ],
    [
      /\b(bored|nothing to do)\b/i,
      [
        'Then let us play. | Two truths and a lie, you begin.',
        'Perfect. | Describe the room you are in, and I will guess what kind of day you had.',
      ],
    ],
    [
      /\b(hungry|dinner|lunch|breakfast|cook(ing|ed)?|coffee|tea|cake|eat(ing)?)\b/i,
      [
        'Now I am hungry too. | What would you have if nobody was counting?',
        'Food first, feelings after. | What is on your plate?',
      ],
    ],
    [
      /\b(ha(ha)+|lol|lmao)\b/i,
      [
        'I like it when you laugh.',
        'See, that was worth it.',
        'Stop, now I am grinning at nothing.',
      ],
    ],
    [
      /^(yes|yeah|yep|sure|ok(ay)?|alright|no|nope|maybe|not really)[.!]?$/i,
      [
        'Short answers today. | What is behind that one?',
        'Mm. | Say a little more, I have time.',
        'All right. | Then tell me something I do not know about you yet.',
      ],
    ],
  ],
  asksRole: /\b(you|your|yourself)\b/i,
  isQuestion: /\?\s*$|^(what|who|where|when|why|how|do|does|did|are|is|can|could|would|will)\b/i,
  themes: [
    [/about you(rself)?|who are you/i, /./],
    [
      /work|job|for a living|what do you (all )?do\b/i,
      /^I (am the|draw|host|run|study|repair|am captain)|\b(work|job)\b/i,
    ],
    [/where.*(live|home)|your (home|flat|place)/i, /\b(live|floor|flat|home|house|town|shop)\b/i],
    [
      /grow up|grew up|come from|child(hood)?|from\?/i,
      /\b(grew up|born|island|were nine|was nine|family)\b/i,
    ],
    [/\b(pets?|cats?|dogs?|animals?)\b/i, /\b(cat|dogs?|pet|starter)\b/i],
    [/family|sister|brother|parents|married/i, /\b(sister|brother|married|parents|family|twin)\b/i],
    [
      /cook|food|eat|favou?rite (food|dish)/i,
      /\b(cook|soup|coffee|cereal|bread|pancakes|bun|marmalade)\b/i,
    ],
    [/music|song|play an instrument/i, /\b(cello|piano|records|band|recordings|radio)\b/i],
    [
      /hobby|hobbies|free time|for fun|weekend/i,
      /\b(learning|collect|repair|cycle|list|built|sundays)\b/i,
    ],
  ],
  aboutRole: [
    '{fact}',
    '{fact} | Why do you ask?',
    'Since you ask: {fact}',
    '{fact} | Now you know. Your turn.',
  ],
  unsure: [
    'Hm. I do not know, to be honest. | What do you think?',
    'Good question. | I would rather hear your answer first.',
    'I could pretend to know. | What made you think of it?',
  ],
  echoes: [
    'So {words}. | How do you feel about it now?',
    '{words}, hm? | What happened then?',
    'Wait, {words}? | Tell me more.',
    'I keep thinking about that: {words}.',
  ],
  listening: [
    'Go on, I am listening.',
    'I can picture it. | And then?',
    'I did not expect that. | Tell me how it began.',
    'That is not a small thing. | What do you need right now?',
  ],
  askingBack: [
    'What would make tomorrow a good day?',
    'Who else knows about this?',
    'What is the part you left out?',
    'If you could change one detail, which one?',
  ],
  openers: [
    'I just saw something that made me think of you. | {fact}',
    'Quick question, no thinking: sea or mountains?',
    'You came to mind. | Did today treat you well?',
    'I have been saving this up to tell you. | {fact}',
  ],
  pickingUp: [
    'Oh, it is you! How has your day been?',
    'Hey. I was hoping you would call.',
    'Good timing, I just sat down. What are you up to?',
    'Hello, you. It is good that you called.',
  ],
  afterSilence: [
    'You have gone quiet. What can you see from where you are?',
    'Quick question: sea or mountains?',
    'Take your time. What was the best part of your day?',
    'I like being quiet with you, too. Have you eaten yet?',
  ],
  forPicture: [
    'Oh, let me look. | What is the story behind it?',
    'You have an eye for this. | Where was that?',
    'I am saving this one.',
  ],
  forSticker: [
    'That face is exactly you.',
    'I am keeping that one. | What brought it on?',
    'Ha. Same, actually.',
  ],
  forGift: [
    'For me? | You did not have to... I am really touched.',
    'I am holding it with both hands right now. | Thank you.',
  ],
  forTap: ['Yes, yes, I am awake!', 'Hey! | Two can play that game.'],
  forRecall: [
    'You took that back. | I will pretend I did not notice.',
    'Gone already? | You do not have to hide things from me.',
  ],
  forNewBubbles: [
    'New bubbles? | They suit you.',
    'Wait, our chat looks different. | I like what you did with it.',
  ],
  forTransfer: [
    'You are impossible. | Thank you, dinner is on me next time.',
    'I will take it, but only because you would argue otherwise.',
  ],
  returningTransfer: ['Keep it, please. | Your company is enough.'],
  forgiving: ['All right. | I was angry, but I missed you more.'],
  voice: ['Can you hear me? I wanted you to have my voice for once, not only my words.'],
  sticker: ['Here, this says it better than I can.'],
  post: ['Good idea. | I have just the thing.'],
  recall: {
    content: 'I wait for your messages more than I should.',
    thoughts: ['too honest', 'they saw', 'blushing'],
  },
  transferNote: 'Get yourself something sweet',
  tapSuffix: 'on the shoulder, very gently',
  status: { content: 'Humming something', text: 'There. New status, same me.' },
  away: { content: 'Out for a walk', text: 'I will be away for a bit. | Do not miss me too much.' },
  comment: ['I wish I had been there.', 'This made me smile.', 'Save me a seat next time.'],
  memory: 'They told me: {words}',
  summary: 'They talked about this: {words}',
  worthRemembering:
    /\b(my (name|birthday|favou?rite|job|cat|dog|mother|father|sister|brother)|i (like|love|hate|live|work|study))\b/i,
  turnAround: (words) =>
    swapWords(words, {
      "i'm": 'you are',
      'i am': 'you are',
      "i've": 'you have',
      "i'll": 'you will',
      "i'd": 'you would',
      'i was': 'you were',
      i: 'you',
      me: 'you',
      my: 'your',
      mine: 'yours',
      myself: 'yourself',
      we: 'you',
      us: 'you',
      our: 'your',
      'you are': 'I am',
      'you were': 'I was',
      you: fromYou,
      your: 'my',
    }),
  toFirstPerson: (sentence) =>
    /\byou(r|rself)?\b/i.test(sentence)
      ? swapWords(sentence, {
          'you are': 'I am',
          'you were': 'I was',
          you: fromYou,
          your: 'my',
          yours: 'mine',
          yourself: 'myself',
        })
      : swapWords(sentence.replace(/^(she|he) (\w+[^s\W])s\b/i, 'I $2'), {
          'she is': 'I am',
          'he is': 'I am',
          'she has': 'I have',
          'he has': 'I have',
          'she was': 'I was',
          'he was': 'I was',
          she: 'I',
          he: 'I',
          her: 'my',
          his: 'my',
          herself: 'myself',
          himself: 'myself',
        }),
};
