/** What the server accepts as changes of the settings record, of the profile and of the community rail. */
import { ROLE_COLORS } from '@kelva/tokens/roleColors'
import { THEME_PREFERENCES } from '@kelva/tokens/themes'
import { z } from 'zod'
import { displayNameSchema } from './authSchemas'
import { LIMITS } from './limits'
import type { RailLayout } from './railLayout'
import { isValidSnowflake } from './snowflake'
import {
  type ProfilePatch,
  QUIET_HOURS_DEFAULT,
  type RailFolderPatch,
  SOUND_DEFAULTS,
  TIME_OF_DAY_PATTERN,
  type UserSettingsPatch,
} from './userSettings'

// The page's content security policy forbids the code that the library would otherwise generate.
z.config({ jitless: true })

const MAX_FOLDERS = 100

const snowflake = z.string().refine(isValidSnowflake)
const integer = (min: number, max: number) => z.number().int().min(min).max(max)
const volume = z.number().min(0).max(200)
const isoTime = z.iso.datetime({ offset: true })

const sounds = z.object({
  volume: z.number().min(0).max(100).default(SOUND_DEFAULTS.volume),
  message: z.boolean().default(SOUND_DEFAULTS.message),
  mention: z.boolean().default(SOUND_DEFAULTS.mention),
  call: z.boolean().default(SOUND_DEFAULTS.call),
  voice: z.boolean().default(SOUND_DEFAULTS.voice),
})

const quietHours = z.object({
  enabled: z.boolean().default(QUIET_HOURS_DEFAULT.enabled),
  start: z.string().regex(TIME_OF_DAY_PATTERN).default(QUIET_HOURS_DEFAULT.start),
  end: z.string().regex(TIME_OF_DAY_PATTERN).default(QUIET_HOURS_DEFAULT.end),
  friendsBypass: z.boolean().default(QUIET_HOURS_DEFAULT.friendsBypass),
})

/** Fields that a patch leaves out stay out: nothing is filled in but the insides of `sounds` and `quietHours`. */
export const userSettingsPatchSchema = z
  .object({
    theme: z.enum(THEME_PREFERENCES),
    accent: z.string().nullable(),
    density: z.enum(['cozy', 'compact']),
    fontScale: integer(12, 20),
    zoom: integer(80, 150),
    reducedMotion: z.enum(['system', 'reduce', 'full']),
    saturation: integer(0, 100),
    highContrast: z.boolean(),
    streamerMode: z.boolean(),
    developerMode: z.boolean(),
    hour24: z.boolean(),
    locale: z.enum(['tr', 'en']),
    timezone: z.string(),
    communityOrder: z.array(z.string()),
    appearance: z
      .object({
        sidebarDensity: z.enum(['cozy', 'compact']),
        reducedTransparency: z.boolean(),
        showAvatarsInCompact: z.boolean(),
      })
      .partial(),
    accessibility: z
      .object({
        focusIndicators: z.enum(['auto', 'always']),
        presenceLabels: z.boolean(),
        animationLevel: z.enum(['full', 'reduced', 'none']),
        announceMessages: z.boolean(),
      })
      .partial(),
    notifications: z
      .object({
        desktop: z.boolean(),
        unreadBadge: z.boolean(),
        taskbarFlash: z.boolean(),
        sounds,
        eventReminders: z.boolean(),
        emailDigest: z.boolean(),
        dndAllowCalls: z.boolean(),
        pushPreviews: z.boolean(),
        zelToasts: z.boolean(),
        quietHours,
      })
      .partial(),
    privacy: z
      .object({
        dmFrom: z.enum(['everyone', 'friends', 'community']),
        friendRequestsFrom: z.enum(['everyone', 'friends-of-friends', 'community']),
        messageScan: z.enum(['off', 'non-friends', 'all']),
        sensitiveMedia: z.enum(['show', 'blur', 'block']),
        showActivity: z.boolean(),
        discoverableByEmail: z.boolean(),
        readReceipts: z.boolean(),
        minor: z.boolean(),
      })
      .partial(),
    voice: z
      .object({
        inputDeviceId: z.string().nullable(),
        outputDeviceId: z.string().nullable(),
        cameraDeviceId: z.string().nullable(),
        inputVolume: volume,
        outputVolume: volume,
        mode: z.enum(['voice-activity', 'push-to-talk']),
        sensitivityAuto: z.boolean(),
        sensitivityDb: z.number().min(-100).max(0),
        echoCancellation: z.boolean(),
        noiseSuppression: z.boolean(),
        autoGainControl: z.boolean(),
        enhancedNoiseSuppression: z.boolean(),
        pttReleaseDelayMs: z.number().min(0).max(2000),
        userVolumes: z.record(z.string(), volume),
        e2eeIndicator: z.boolean(),
      })
      .partial(),
    desktop: z
      .object({
        openOnStartup: z.boolean(),
        startMinimized: z.boolean(),
        closeToTray: z.boolean(),
        hardwareAcceleration: z.boolean(),
        gameDetection: z.boolean(),
        manualGames: z.array(z.string().max(LIMITS.gameNameLength)).max(LIMITS.addedGames),
        updateChannel: z.enum(['stable', 'beta']),
        autoInstallUpdates: z.boolean(),
        voiceOverlay: z.boolean(),
        voiceOverlayWhen: z.enum(['minimized', 'background']),
        voiceOverlaySpeakingOnly: z.boolean(),
        voiceOverlayOpacity: integer(40, 100),
      })
      .partial(),
    keybinds: z.array(
      z.object({
        action: z.string().max(64),
        keys: z.array(z.string().max(24)).max(4),
        global: z.boolean().default(false),
      }),
    ),
    onboarding: z
      .object({
        completedAt: z.string().nullable(),
        step: z.string().nullable(),
        interests: z.array(z.string().max(32)).max(20),
      })
      .partial(),
  })
  .partial() satisfies z.ZodType<UserSettingsPatch>

// Checked by the compiler: a value that is missing in the schema would be refused when somebody saves it, and a setting
// that is missing there would not be saved.
true satisfies UserSettingsPatch extends z.input<typeof userSettingsPatchSchema> ? true : never
true satisfies Complete<z.output<typeof userSettingsPatchSchema>> extends Complete<UserSettingsPatch> ? true : never
type Complete<Settings> = { [Name in keyof Settings]-?: Required<Settings[Name]> }

export const profilePatchSchema = z
  .object({
    displayName: displayNameSchema,
    bio: z.string().max(LIMITS.bioLength),
    pronouns: z.string().max(LIMITS.pronounsLength),
    accentColor: z
      .string()
      .regex(/^#[0-9a-f]{6}$/i)
      .nullable(),
    tags: z.array(z.string().trim().min(1).max(LIMITS.tagLength)).max(LIMITS.profileTags),
    locale: z.enum(['tr', 'en']),
    status: z.enum(['online', 'idle', 'dnd', 'invisible']),
    customStatus: z
      .object({
        emoji: z.string().max(64).nullish(),
        text: z.string().max(LIMITS.customStatusLength),
        expiresAt: isoTime.nullish(),
      })
      .nullable(),
    avatarAttachmentId: snowflake.nullable(),
    bannerAttachmentId: snowflake.nullable(),
    bannerArt: z.string().max(32).nullable(),
  })
  .partial() satisfies z.ZodType<ProfilePatch>

/** The whole gallery of a profile, in its order: pictures that stay and new uploads. */
export const gallerySchema = z.object({
  items: z
    .array(z.union([z.strictObject({ id: snowflake }), z.strictObject({ attachmentId: snowflake })]))
    .max(LIMITS.galleryItems),
})

const folderName = z.string().trim().max(LIMITS.folderNameLength)
const folderColor = z.enum(ROLE_COLORS).nullable()

const isUnique = (values: readonly string[]) => new Set(values).size === values.length

/** Body of PUT `/users/@me/rail`. */
export const railLayoutSchema = z
  .object({
    order: z.array(snowflake).max(LIMITS.communitiesJoined),
    folders: z
      .array(
        z.object({
          id: snowflake,
          name: folderName,
          color: folderColor,
          communityIds: z.array(snowflake).min(1).max(LIMITS.communitiesJoined),
        }),
      )
      .max(MAX_FOLDERS),
  })
  .refine(({ order }) => isUnique(order), { path: ['order'], error: 'Bir topluluk sırada iki kez olamaz.' })
  .refine(({ folders }) => isUnique(folders.map((folder) => folder.id)), {
    path: ['folders'],
    error: 'Klasör kimlikleri benzersiz olmalı.',
  })
  .refine(({ folders }) => isUnique(folders.flatMap((folder) => [...new Set(folder.communityIds)])), {
    path: ['folders'],
    error: 'Bir topluluk tek bir klasörde olabilir.',
  }) satisfies z.ZodType<RailLayout>

export const railFolderPatchSchema = z
  .object({ name: folderName, color: folderColor })
  .partial()
  .refine(({ name, color }) => name !== undefined || color !== undefined, {
    error: 'Değiştirilecek bir alan gönder.',
  }) satisfies z.ZodType<RailFolderPatch>
