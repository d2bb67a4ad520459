import type { Hearing } from '../phrasebook';

export const hearing: Hearing = {
  topics: {
    crisis:
      /\b(kill(ing)? myself|suicid\w+|end (my life|it all)|(want|going|wanna) (to )?die|(hurt|cut)(ting)? myself|(don'?t|do not|no longer) (want|wanna) (to )?(live|be here|wake up))\b/i,
    boundary:
      /\b((don'?t|do not|rather not) (want|wanna|talk|feel like)( to)?( talk)? ?(about (it|that)|talking|now)|leave me alone|stop asking|none of your business)\b/i,
    complaint:
      /(not what i (asked|meant|said)|you (always|already|just) (say|said|ask|asked) (that|this|so)|you('re| are) not (listening|making sense)|(doesn'?t|does not|makes no) (make )?sense|you don'?t (listen|understand|get it))/i,
    doubt: /^(oh )?(really|seriously|for real|are you sure|honestly|you sure)( now)?\s*\?+$/i,
    reason: /^(but |and )?(why|how come)( (not|is that|so))?\s*\?*$/i,
    confusion: /^(what|huh|hm|eh|sorry|pardon|wdym|what do you mean)\s*\?+$/i,
    goOn: /^((and|so) (then|what)|go on|tell me more|continue|what happened( then| next)?|and)\s*[?.!]*$/i,
    teaser: /^(guess what|you won'?t believe|you'?ll never guess|i have (some )?news|big news)/i,
    bedtime:
      /\b(good ?night|nighty|sweet dreams|z{3,}|sleep (well|tight)|(go(ing)?|off|head(ing)?|time) (to|for) (bed|sleep))\b|😴/i,
    leaving:
      /\b((good)?bye|see (you|ya)|talk (to you )?(later|soon|tomorrow)|ttyl|brb|(have|got|need|gotta) (to )?go( now)?[.!]*$)/i,
    greeting: /^(hi|hello|hey|hiya|yo|good (morning|afternoon|evening))\b[^?]{0,12}$/i,
    wellBeing:
      /how are you|how('s| is| was) (it going|your (day|week)|life)|what('s| are) you (all |guys )?(up to|doing)|what('s| is) up\b|how do you feel/i,
    identity:
      /\bare (you|u) (even |really |just )*(real|human|an? (real )?(person|human|bot|robot|machine|computer|program|ai))\b|\b(you'?re|you are) (only |just )?an? (ai|bot|robot|machine|program)\b|\b(chat ?gpt|language model|wish you were (real|here))\b/i,
    openEnd:
      /what (should|shall|can|do) we (talk about|do)|(ask|tell) me (something|anything)$|i don'?t know what to (say|write|talk about)/i,
    joke: /\b(tell (me|us) a joke|(any|another|know a|one more) jokes?|make me laugh|something funny)\b/i,
    story: /\b(tell (me|us) a (\w+ )?story|sing (me|us|something)|a poem|entertain me)\b/i,
    clock: /what time is it|what('s| is) the time|how late is it/i,
    confiding:
      /\b(can|may|could) i (tell|ask) you\b|i have to tell you something|want to hear something/i,
    company:
      /\b(stay with me|keep me company|don'?t (go|leave)( me)?\b|be here for me|can we be friends|(are|will) you (still )?(there|here)( for me)?\b)/i,
    meeting:
      /\b(can|could|will|would|when can|do) you (come|visit|meet)\b|(come over|meet (me|up)|(can|when can) we meet|see you in person)\b/i,
    photo:
      /what do you look like|(send|show) (me )?(a |your |another )?(photo|picture|pic|selfie|face)/i,
    insult:
      /\b(fuck (you|off)|shut up|screw you|i hate you|you('re| are)? (so |really |such an? |an? |just )*(stupid|idiot|dumb|boring|useless|annoying|ugly|creepy|liar|moron|asshole|bitch))\b/i,
    apology: /\b(i'?m sorry|^sorry|apologi[sz]e|my fault|forgive me)\b/i,
    grief:
      /\b(died|is dead|funeral|passed away|lost my (mum|mom|mother|dad|father|wife|husband|son|daughter|baby|cat|dog|grand\w+|friend))\b/i,
    heartbreak: /\b(br[eo]ke? ?up|dumped|my ex|divorc\w+|cheated on|left me|rejected me)\b|💔/i,
    sadness:
      /\b(cheer me up|died|dead|funeral|passed away|sad|cry(ing)?|cried|lonely|alone|hurts|hurt me|awful|terrible|horrible|(bad|hard|rough) (day|week)|(got|was|been) (fired|laid off|robbed)|lost my job|accident|(nobody|no one) (understands|likes|loves|cares|wants)|upset|depress\w+|disappointed|hopeless|worthless|miss (my|him|her|them|home)|failed)\b|[😢😭😞😔🥺]/iu,
    concern:
      /\b(hospital|surgery|diagnos\w+|cancer|tumou?r|the (vet|doctor)|test results|(not|won'?t|doesn'?t|stopped|hardly|barely) eat(ing|s)?)\b/i,
    sigh: /^(ugh+|argh+|sigh|meh|oof|\*sighs?\*)[.!]*$/i,
    worry: /\b(anxi\w+|worr(y|ied)|scared|afraid|terrified|panic\w*|frightened|nightmares?)\b/i,
    pressure:
      /\b(stress\w*|nervous|overwhelmed|too much to do|(?:exams?|deadlines?|interviews?|presentation)(?<!\b(?:passed|got|after)\b.{0,60}))\b/i,
    anger:
      /\b(angry|furious|annoy(ed|ing)|hate|unfair|rude|mad at|sick of|yell\w*|told me off|scolded|shout\w*|humiliat\w+|insulted|critici[sz]es?|ignored|bull(y|ied)|argu(ed|ing|ment)|fight with|fought|lied to|(never|doesn'?t|don'?t|won'?t) (listen|care|understand))\b|[😡🤬😤]/iu,
    illness:
      /\b(sick|ill|headache|migraine|(broke|hurt|twisted) my \w+|injured|fever|a cold|the flu|pain|cough\w*|throw(ing)? up)\b|[🤒🤧]/iu,
    tiredness:
      /\b(tired|exhausted|sleepy|worn out|burn(ed|t) out|long day|overtime|(can'?t|couldn'?t|cannot) sleep|insomnia)\b|🥱/i,
    birthday:
      /(it'?s|today is|tomorrow is) my birthday|my birthday (is|was) (today|tomorrow|yesterday)|i (turned|turn|am turning) \d+/i,
    holiday:
      /\b(merry (christmas|xmas)|happy (new year|easter|holidays|halloween|thanksgiving|valentine\w*))\b/i,
    thanks: /\b(thanks|thank you|thx|appreciate (it|that|you))\b|🙏/i,
    affection: /\b(love|miss(ed)?|like|adore|need) (you|u)\b|\b(kiss|hug)(es)?\b|[❤😍🥰😘💕]/iu,
    compliment:
      /\b(you('re| are)|that('s| is| was)) (so |really |very |the |such an? |an? |quite )*(sweet|kind|nice|cute|funny|lovely|beautiful|wonderful|amazing|great|best|good|smart|clever|adorable|interesting)\b/i,
    recommendation:
      /\b(recommend\w*|suggest\w*|what should i (watch|read|listen|cook|eat|play)|any good (films?|movies?|books?|songs?|shows?|series))\b/i,
    bigStep:
      /\b(quit (my|the) job|gave notice|resigned|pregnant|engaged|getting married|moving (abroad|out)|having a baby|came out to)\b/i,
    joy: /\b(happy|(great|good|amazing) news|excited|passed|promot(ed|ion)|got (the|a new|an?) (job|offer|prize|raise)|finally|got into|accepted|(i|we) won|yay|proud|so good|best day)\b|[🎉🥳🎊]/iu,
    relief:
      /\b(feel(ing)?|am|i'm) (a (lot|bit|little) |much )?(better|relieved|calmer|okay now|fine now)\b/i,
    boredom: /\b(bored|boring|nothing to do|play (a )?game|let'?s play|kill time)\b/i,
    laughter: /\b((ha){2,}h?|(he){2,}|lol|lmao|rofl)\b|[😂🤣😆😹]/iu,
    advice:
      /\b((what|how) (should|shall|would|can|do) (i|you) (do|say|handle|tell)\b(?! for)|should i|any (advice|tips|ideas)|(give me|need) (some |an? |your )?(advice|tips|help)|help me|do you think (i|he|she|they|my)\b|how (can|do) i)\b/i,
    shrug:
      /^(well,? |um,? )?((i )?(don'?t|do not) know|dunno|idk|no idea|not sure|whatever)\b.{0,10}$/i,
    agreement:
      /^(yes|yeah|yep|yup|sure|ok(ay)?|alright|right|true|exactly|h?m+|uh ?huh|no|nope|nah|maybe|not really|fine|good|nice|cool|great|wow|i guess( so)?|(that'?s )?true|👍)[.! ]*$/i,
    pets: /\b(cats?|dogs?|pupp(y|ies)|kittens?|pets?|hamster|rabbit|parrot)\b/i,
    romance:
      /\b(a date|crush|thinking (about|of) (her|him)|(girl|boy)friend|husband|wife|fianc\w+|in love|kissed|flirt\w*|wedding|tinder)\b/i,
    family:
      /\b(mum|mom|mother|dad|father|parents?|sister|brother|grand(ma|pa|mother|father)|son|daughter|family|uncle|aunt|cousin)\b/i,
    friends: /\b(my (best )?friends?|a friend|roommate|flatmate|neighbou?rs?)\b/i,
    work: /\b(work(ing|ed)?|job|boss|office|colleagues?|cowork\w+|meetings?|clients?|customers?|shift)\b/i,
    study:
      /\b(school|class(es)?|homework|college|university|teacher|professor|essay|thesis|study(ing)?|studied|lesson|course)\b/i,
    food: /\b(hungry|dinner|lunch|breakfast|cook(ing|ed)?|bak(ing|ed)|coffee|tea|cake|pizza|pasta|soup|bread|pancakes?|noodles|rice|salad|sandwich|chocolate|snacks?|eat(ing)?|ate|recipe)\b/i,
    music: /\b(music|songs?|concert|album|guitar|piano|band|playlist|sing(ing)?)\b/i,
    films:
      /\b(movies?|films?|series|netflix|anime|books?|novel|reading|games?|gaming|episode|manga)\b/i,
    travel:
      /\b(trip|travel\w*|holidays?|vacation|flight|airport|train|beach|mountains?|abroad|the sea|hotel)\b/i,
    home: /\b(moved|moving|apartment|flat|my (new )?(room|house|place)|landlord|furniture)\b/i,
    weather:
      /\b(weather|rain(s|ing|y|ed)?|snow(s|ing|ed)?|sunny|storm|too hot|freezing|cold outside)\b/i,
    sport:
      /\b(gym|run(ning)?|jog\w*|yoga|climb\w*|hik(e|ing)|swim(ming)?|football|soccer|tennis|work ?out|cycling|bike)\b/i,
    money: /\b(money|rent|bills?|salary|expensive|(i'm|am) broke|debts?|savings?)\b/i,
  },
  isQuestion:
    /\?\s*$|^tell me (more |something )?(about|a secret)|^(so |and |but )?(what|who|where|when|why|how|which|do|does|did|are|is|can|could|would|will|have you)\b/i,
  asksRole: /\b(you|your|yours|yourself|u)\b/i,
  speaksOfSelf: /\b(i|i'm|i'd|i've|my|mine|myself|our)\b/i,
  asksToRecall:
    /\b(do you (still |even )?remember|(did|have|had) i (ever |already |not )?(tell|told|mention\w*|say|said)|what (did|have|had) (i|we) (just )?(tell|told|say|said|talk)|what do you know about me|have you forgotten|what('s| is| was| are) my)\b/i,
  asksName: /\b(what('s| is| was) my name|who am i|(know|remember|forgotten) my name)\b/i,
  asksTaste: /\bdo you (really |also |even )?(like|love|enjoy|want)\b/i,
  themes: {
    self: /about (you|yourself)\b|a secret|who are you|introduce yourself/i,
    work: /\b(work|job|for a living|profession|what do you (all )?do\b(?! (when|if|about)))/i,
    home: /where.*\b(live|home|from where)\b|your (home|flat|place|room)/i,
    origin: /gr[eo]w up|come from|child(hood)?|(you|are) from\b/i,
    pets: /\b(pets?|cats?|dogs?|animals?)\b/i,
    family: /family|sister|brother|siblings|parents|married/i,
    food: /\b(cook\w*|food|eat|drink|favou?rite (dish|meal))\b/i,
    music: /music|songs?\b|instrument|\bsing\b/i,
    hobbies: /hobby|hobbies|free time|for fun|weekends?/i,
  },
  worthRemembering:
    /\b(my (\w+ )?(name|birthday|favou?rite|job|cat|dog|wife|husband|boyfriend|girlfriend|mother|mum|mom|father|dad|sister|brother|son|daughter|family) |(i|we) (\w+ )?(like|love|hate|live|work|study|moved|have an?|got an?|used to|grew up|am (from|an? )))|\b(i'm|i am) (from|an?|allergic|afraid of|learning)\b/i,
  smallWords:
    /^(an?|he|it|its|we|my|me|i|in|on|at|to|of|so|now|last|next|this|these|those|every|after|before|because|maybe|since|the|and|you|your|are|was|were|what|when|where|who|why|how|has|have|had|did|does|that|this|with|for|from|about|can|could|would|will|should|tell|told|say|said|know|think|like|there|they|them|she|her|him|his|our|not|but|all|any|one|out|get|got|just|very|really|some|into|than|then|name|called|remember|forget|yesterday|today|ever|much|many|more|been|being|too|yes|old|new|people|else|first|last)$/i,
  fillers:
    /^((yeah|yes|yep|no|well|so|hm+|ok(ay)?|oh|um+|uh+|ah+|and|but|because|haha\w*|lol|actually|honestly|anyway)[\s,.!…]+)+/i,
};
