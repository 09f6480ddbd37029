export type Language = 'ar' | 'en' | 'fr' | 'es';

/** Short talks between members; a line for each message, speakers by turns. */
export const DIALOGUES: Record<Language, readonly (readonly string[])[]> = {
  ar: [
    [
      'صباح الخير جميعًا ☀️',
      'صباح النور والسرور',
      'كيف كان افتتاح السوق اليوم؟',
      'هادئ حتى الآن، الكل ينتظر بيانات التضخم الساعة 3:30',
      'أنا سأبقى خارج السوق حتى تصدر الأرقام',
      'قرار حكيم 👌',
    ],
    [
      'هل جرّب أحدكم العمل من المكتبة العامة الجديدة؟',
      'نعم، المكان رائع والإنترنت سريع',
      'والقهوة؟',
      'القهوة… لنقل إن الإنترنت سريع 😅',
      '😂😂',
    ],
    [
      'من حضر الورشة أمس؟',
      'أنا، وكانت مفيدة جدًا خصوصًا الجزء الأخير عن إدارة المخاطر',
      'هل يوجد تسجيل لها؟',
      'سيُرفع التسجيل مساء اليوم في قسم الدروس',
      'ممتاز، شكرًا لكم',
    ],
    [
      'عندي سؤال للمبتدئين: ما أول كتاب تنصحون به؟',
      '«مستثمر صبور» بداية ممتازة ولغته سهلة',
      'وأنصحك أن تكتب كل صفقة في دفتر، حتى الصغيرة',
      'صحيح، الدفتر علّمني أكثر من أي كتاب',
      'سأبدأ من اليوم 📒',
    ],
    [
      'تذكير: اللقاء الأسبوعي يوم الخميس الساعة 8:00 مساءً بتوقيت الرياض',
      'هل سيكون صوتيًا فقط؟',
      'نعم، غرفة صوتية، ومن أراد السؤال يرفع يده',
      'سأكون على الطريق لكن سأستمع إن شاء الله',
    ],
    [
      'الجو اليوم لا يُصدّق، مطر منذ الفجر 🌧️',
      'عندنا 41 درجة، خذوا الشمس وأعطونا المطر',
      'صفقة عادلة!',
    ],
    [
      'هل لاحظتم أن التقرير الجديد فيه خطأ في الصفحة 12؟',
      'أي خطأ؟',
      'مجموع الأعمدة لا يساوي 100%',
      'معك حق، سأبلّغ الفريق الآن',
      'وصلهم التنبيه، والنسخة المصححة خلال ساعة',
    ],
    [
      'مبروك لكل من اجتاز الاختبار النهائي 🎉',
      'الله يبارك فيك، لم أتوقع أن أنجح من المرة الأولى',
      'تعبت واستحقيت',
      'متى يبدأ المستوى الثاني؟',
      'الأحد بعد القادم، والتسجيل مفتوح الآن',
    ],
  ],
  en: [
    [
      'Morning all! Anyone up for the harbour walk on Saturday?',
      'Count me in. What time?',
      '7:30 at the old crane, the light is best before nine',
      'That is a cruel hour for a weekend 😄',
      'There will be cinnamon buns.',
      'Fine. 7:30.',
    ],
    [
      'Has anybody compared the 35 mm with the 50 for street work?',
      'I carried both for a year. The 35 stayed on the camera, the 50 stayed in the bag.',
      'Same here, but I crop a lot',
      'Thanks, that settles it',
    ],
    [
      'My tripod finally gave up. Recommendations under 150?',
      'Look for a used one, they last forever',
      'Seconded. Mine is older than my marriage',
      'And sturdier? 😂',
      'No comment.',
    ],
    [
      'The library has a small exhibition about the city in the 1960s, free until the 28th',
      'Went yesterday. The contact sheets alone are worth it.',
      'Going on Thursday after work if anybody wants to join',
      'I would love to',
    ],
    [
      'Quick question: how do you keep track of your negatives?',
      'Binder, one page a roll, date and place on the edge',
      'A shoebox and hope',
      'I feel seen',
    ],
    [
      'Reminder that the monthly theme is “doorways”',
      'Does a garage count?',
      'If you can walk through it, it counts',
      'Then I have eleven candidates already',
    ],
    [
      'Did the update fix the export for anyone?',
      'Yes, works again since this morning',
      'Still broken here, but I have not restarted yet',
      'Restart first, then panic',
      'Restarted. No panic needed.',
    ],
  ],
  fr: [
    [
      'Bonjour à tous, qui vient dimanche au lac ?',
      'Moi ! Je prends la voiture, j’ai trois places',
      'Je veux bien une place, merci',
      'Rendez-vous à 8 h 15 devant la gare',
      'N’oubliez pas les chaussures, le sentier est encore humide',
    ],
    [
      'Le refuge rouvre le 12, je viens d’appeler',
      'Enfin ! Leur tarte aux myrtilles m’a manqué',
      'On réserve pour combien de personnes ?',
      'Six pour l’instant',
    ],
  ],
  es: [
    [
      '¿Alguien tiene una buena receta de gazpacho?',
      'Mi abuela lo hacía sin pepino y con un poco de comino',
      '¡Con comino! Eso lo pruebo hoy mismo',
      'Avísanos qué tal, por favor',
      'Ha quedado buenísimo 🍅',
    ],
    [
      'El mercado del sábado empieza a las nueve',
      '¿Quedamos en la puerta de siempre?',
      'Perfecto, yo llevo las bolsas',
      'Y yo el hambre 😋',
    ],
  ],
};

/** What members answer when somebody writes to them. */
export const ANSWERS: Record<Language, readonly string[]> = {
  ar: [
    'أتفق معك',
    'شكرًا على المشاركة 🙏',
    'فكرة جميلة، كيف نبدأ؟',
    'سأراجع الموضوع وأرد عليك',
    'بالضبط!',
  ],
  en: [
    'Good point!',
    'Ha, same here 😄',
    'Thanks for sharing',
    'Let me check and come back to you',
    'Exactly.',
  ],
  fr: ['Bonne idée !', 'Merci pour l’info', 'Je regarde et je te dis', 'Tout à fait d’accord'],
  es: ['¡Buena idea!', 'Gracias por avisar', 'Totalmente de acuerdo', 'Luego te cuento'],
};
