/** "Ben", "Ben and Cleo", "Ben, Cleo and David". */
const listOf = (names: string[]) =>
  names.length > 1 ? `${names.slice(0, -1).join(', ')} and ${names.at(-1)}` : names[0];

/** Everything that the app's own screens say. */
export const TEXTS = {
  appName: 'Vinto',
  back: 'Back',
  cancel: 'Cancel',
  loading: 'Loading',
  someone: 'Someone',
  details: (title: string) => `${title}. Details`,

  errors: {
    noServer: 'Vinto is not connected to its server yet.',
    noConnection: 'No connection. Check your internet and try again.',
    unknown: 'Something went wrong.',
    unreadable: 'This device may be full. Make some room on it, or restart it.',
    notLetIn: 'You have not been let in.',
    noMessageService: 'Messages are not connected yet.',
    otherUser: 'Someone else has signed in here.',
    signedOut: 'You were signed out. Ask the admin for a code.',
    removed: 'You were signed out. Ask to join again.',
    adminSignedOut: 'You were signed out. Sign in with your setup key.',
    signInAgain: 'Ask the admin for a code. If you are the admin, use your setup key.',
  },

  notifications: {
    off: 'Notifications are off on this phone.',
    turnOn: 'Turn on',
    stillOff: 'Notifications are still off',
    refused: 'Allow them for Vinto in the settings of this phone.',
    openSettings: 'Open settings',
    advice:
      'Allow them for Vinto in the settings of this phone or browser. If that does not help, ask the admin.',
    homeScreenAdvice:
      'They need Vinto on your home screen. First ask the admin for a code. Then press Share in Safari and "Add to Home Screen". Open Vinto there, and sign in with the code.',
    messages: 'Messages',
    incomingCalls: 'Incoming calls',
    missedCalls: 'Missed calls',
    accepting: 'Connecting…',
    rejecting: 'Declining…',
  },

  homeScreen: {
    title: 'Put Vinto on your home screen',
    text: 'Only there can it tell you of messages and calls.',
    steps: ['Press Share.', 'Scroll down to "Add to Home Screen".', 'Open Vinto from your home screen.'],
    hint: 'No Share button? Press the three dots, or open this page in Safari.',
    skip: 'Not now',
  },

  welcome: {
    prompt: {
      join: 'Type your name and ask to join.',
      code: 'Type the code the admin gave you.',
      key: 'Type your private setup key.',
    },
    code: 'Code',
    key: 'Setup key',
    name: 'Your name',
    join: 'Ask to join',
    signIn: 'Sign in',
    toCode: 'I have a code for my account',
    toKey: 'I am the admin',
    notLasting:
      'This address is not secure (HTTPS), or this browser stores nothing for it, so you stay signed in only until you close or reload the page.',
  },

  waiting: {
    title: 'Waiting to be admitted',
    text: 'The admin has your request. This page changes by itself when they accept.',
    action: 'Check now',
  },

  unreachable: { title: 'Vinto cannot start', action: 'Try again', signIn: 'Sign in again' },
  broken: { title: 'Something went wrong', text: 'Your messages are still there.', action: 'Try again' },

  refused: {
    title: 'Not let in',
    text: 'The admin did not accept this request.',
    action: 'Start again',
  },

  people: {
    title: 'People',
    withCount: (waiting: number) => (waiting > 0 ? `People ${waiting}` : 'People'),
    nobody: 'Nobody has asked to join yet.',
    admin: 'Admin',
    waiting: 'Waiting to be let in',
    member: 'In Vinto',
    accept: 'Accept',
    decline: 'Decline',
    code: 'Code',
    codeTitle: (name: string) => `Code for ${name}`,
    codeText: (code: string, name: string) =>
      `${code}\n\nIt works once, for 24 hours. Give it only to ${name}.`,
    remove: 'Remove',
    removeTitle: (name: string) => `Remove ${name}?`,
    removeText:
      'They are signed out of Vinto on every phone and cannot come back unless you let them in again.',
  },

  chat: {
    title: 'Chat',
    empty: 'No messages. They go 12 hours after they are read.',
    lost: 'No longer in Vinto',
    whyLost: (name: string) => `${name} is no longer in Vinto. If they are back, start a new chat with them.`,
    leaveTitle: 'Leave this chat?',
    leaveText: 'It is back as soon as one of you opens it again.',
    leaveLostText: (name: string) => `${name} is no longer in Vinto, so it will not come back.`,
    delete: 'Delete',
    deleteTitle: 'Delete this chat?',
    deleteText: 'All its messages are deleted for everyone, also those that nobody has read yet.',
  },

  attach: {
    button: 'Add a photo, video or file',
    close: 'Close',
    library: 'Photo or video',
    photo: 'Take a photo',
    video: 'Record a video',
    file: 'File',
  },

  calls: {
    title: 'Calls',
    call: 'Call',
    video: 'Video',
    voiceCall: 'Voice call',
    videoCall: 'Video call',
    notReadyTitle: 'Calls are not ready',
    notReadyText: 'Check your internet and try again.',
    notReadyLine: 'Calls are not ready. Check your internet.',
    didNotStart: 'The call did not start',
    loading: 'Loading…',
    none: 'No calls in the last 30 days.',
    youCalled: 'You called',
    calledYou: 'Called you',
    missed: 'Missed call',
    closeNotice: 'OK',
    cutOff: 'No connection. Trying again…',
    lost: (names: string[]) =>
      `${listOf(names)} ${names.length > 1 ? 'have' : 'has'} no connection. Trying again…`,
    brokenOff: 'The call broke off',
    brokenOffText: 'The connection was lost. Try again in a little while.',
    sound: {
      unknown: 'Sound',
      choose: 'Play sound on',
      change: (output = 'Phone') => `Sound: ${output}. Change`,
      outputs: {
        Speaker: 'Speaker',
        Earpiece: 'Phone',
        'Bluetooth Device': 'Bluetooth',
        'Wired Headset': 'Headset',
      } as Record<string, string>,
    },
  },

  newChat: {
    title: 'New chat',
    short: 'New',
    nobody: 'No one else is in Vinto yet.',
    start: 'Start chat',
    makeGroup: 'Make group',
  },

  about: {
    title: 'About',
    block: 'Block',
    blockTitle: (name: string) => `Block ${name}?`,
    blockText: 'They cannot message you here. You can unblock them in Settings.',
  },

  group: {
    title: 'Group',
    name: 'Group name',
    saveName: 'Save name',
    members: 'In this group',
    you: 'You',
    addSomeone: 'Add someone',
    add: 'Add',
    leaveGroup: 'Leave group',
    leave: 'Leave',
    leaveTitle: 'Leave this group?',
    leaveText: 'Someone in the group must add you back.',
    leaveLastText: 'Nobody else is in it, so it will not come back.',
    deleteTitle: 'Delete this group?',
  },

  settings: {
    addPhoto: 'Add a photo',
    changePhoto: 'Change photo',
    blocked: 'Blocked people',
    nobodyBlocked: 'Nobody.',
    unblock: 'Unblock',
    blockedListFailed: 'The blocked list could not be loaded.',
    title: 'Settings',
    signedInAs: (name: string) => `Signed in as ${name}.`,
    retention: 'Messages go 12 hours after they are read. Unread messages go after 30 days.',
    privacy: 'The message service (Dravel) can read messages, and its backups may last longer.',
  },

  signOut: {
    button: 'Sign out',
    title: 'Sign out?',
    adminText: 'You will need your setup key to get back in.',
    memberText: 'You will need a code from the admin to get back in.',
    unsentText: 'Some of what you wrote has not been sent yet. It would be lost.',
  },
};
