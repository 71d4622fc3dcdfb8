/** The numbers that client and server share, and the fixed choices that pickers offer. */

const KIB = 1024
export const MIB = 1024 * KIB

/** Bytes for sizes, characters for lengths, counts otherwise, unless the name says a unit. */
export const LIMITS = {
  messageLength: 4000,
  attachmentsPerMessage: 10,
  fileSize: 25 * MIB,
  /** The largest upload that a declaration may name. */
  fileSizePremium: 100 * MIB,
  imageMaxPixels: 40_000_000,
  avatarSize: 8 * MIB,
  bannerSize: 10 * MIB,
  emojiSize: 256 * KIB,
  iconSize: 8 * MIB,
  coverSize: 10 * MIB,
  gallerySize: 10 * MIB,
  voiceNoteSize: 8 * MIB,
  /** Pixels of an emoji's width and height. */
  emojiMaxDimension: 128,
  animatedMaxPixels: 100_000_000,
  waveformSamples: 256,
  communitiesJoined: 100,
  communitiesOwned: 10,
  folderNameLength: 32,
  channelsPerCommunity: 500,
  channelsPerCategory: 50,
  rolesPerCommunity: 250,
  emojisPerCommunity: 100,
  reactionKindsPerMessage: 20,
  /** The owner included. */
  groupDmRecipients: 10,
  groupNameLength: 100,
  friends: 1000,
  pinsPerChannel: 25,
  threadNameLength: 100,
  forumTags: 20,
  tagsPerPost: 5,
  pollOptions: 10,
  pollOptionLength: 55,
  pollQuestionLength: 300,
  activeInvitesPerCommunity: 1000,
  usernameChangesPerHour: 2,
  bioLength: 190,
  pronounsLength: 40,
  displayNameLength: 32,
  nicknameLength: 32,
  memberSearchLength: 32,
  customStatusLength: 128,
  channelTopicLength: 1024,
  stageTopicLength: 120,
  communityNameMin: 2,
  communityNameMax: 100,
  communityDescription: 300,
  communityLongDescription: 2000,
  communityTags: 5,
  profileTags: 5,
  /** Of communities and profiles. */
  tagLength: 24,
  communityLinks: 5,
  linkLabelLength: 40,
  linkLength: 512,
  galleryItems: 12,
  eventNameLength: 100,
  eventDescriptionLength: 1000,
  reportDetailsLength: 1000,
  /** Why moderators did something, and what they write down about it. */
  reasonLength: 512,
  voiceMessageSeconds: 180,
  slowmodeMaxSeconds: 21_600,
  bulkDeleteMax: 100,
  bulkDeleteMaxAgeDays: 14,
  /** Games that somebody adds to those which the desktop host knows. */
  addedGames: 50,
  gameNameLength: 100,
  pageSize: 50,
  pageSizeMax: 100,
  /** A paste above this counts as a long paste in the composer. */
  longPasteChars: 2000,
  /** Messages of emoji alone are drawn large up to this many. */
  jumboEmojiMax: 27,
  markdownMaxNesting: 4,
} as const

/** Seconds; 0 never expires. */
export const INVITE_EXPIRY_OPTIONS = [1800, 3600, 21_600, 43_200, 86_400, 604_800, 0] as const
/** 0 is unlimited. */
export const INVITE_MAX_USES_OPTIONS = [0, 1, 5, 10, 25, 50, 100] as const
/** Seconds between a member's messages; 0 is off. */
export const SLOWMODE_OPTIONS = [0, 5, 10, 15, 30, 60, 120, 300, 600, 900, 1800, 3600, 7200, 21_600] as const
/** Minutes; null lasts until turned back on. */
export const MUTE_DURATIONS = [15, 60, 480, 1440, null] as const
/** Seconds of a banned member's messages to delete; 0 deletes none. */
export const DELETE_MESSAGE_WINDOWS = [0, 3600, 86_400, 604_800] as const
/** 28 days. */
export const MAX_TIMEOUT_MS = 2_419_200_000
/** How long a hidden window waits before it reports away-from-keyboard. */
export const AFK_HIDDEN_DELAY_MS = 15_000
export const MIN_BIRTH_YEAR = 1900

export const ACCENT_PALETTE = [
  '#7C5CFF',
  '#5F7CFF',
  '#2FB5A0',
  '#3FA66B',
  '#C9A227',
  '#E07A3F',
  '#E05A6B',
  '#D45AA8',
  '#8E6BD8',
  '#4A9FD8',
  '#6C7A99',
  '#B5654A',
] as const
