/** The fields of account forms and the registration request, with the messages that forms show. */
import { toCode } from '@kelva/shared/folding'
import { z } from 'zod'
import { LIMITS, MIN_BIRTH_YEAR } from './limits'
import { SNOWFLAKE_PATTERN } from './snowflake'
import { ageInYears, isValidEmail, isValidUsername, isVisible } from './validators'

export const idSchema = z.string().regex(SNOWFLAKE_PATTERN, 'Geçersiz kimlik.')

export const emailSchema = z.string().trim().overwrite(toCode).refine(isValidEmail, 'Geçerli bir e-posta adresi gir.')

export const usernameSchema = z
  .string()
  .trim()
  .overwrite(toCode)
  .refine(
    isValidUsername,
    'Kullanıcı adı 2–32 karakter olmalı; Türkçe karakter olmadan harf, rakam, nokta ve alt çizgi içerebilir.',
  )

export const displayNameSchema = z
  .string()
  .trim()
  .max(LIMITS.displayNameLength)
  .refine(isVisible, 'Görünen ad gerekli.')

export const passwordSchema = z.string().min(8, 'Şifre en az 8 karakter olmalı.').max(128)

export const birthDateSchema = z
  .object(
    { year: z.int().min(MIN_BIRTH_YEAR).max(2100), month: z.int().min(1).max(12) },
    { error: 'Doğum tarihini seç.' },
  )
  .refine(({ year, month }) => ageInYears(year, month, new Date()) >= 0, 'Doğum tarihi gelecekte olamaz.')

export const localeSchema = z.enum(['tr', 'en'])

export const platformSchema = z.enum(['web', 'desktop-win', 'desktop-mac', 'mobile-web', 'ios', 'android'])

/** The body of POST /auth/register. */
export const registerSchema = z.object({
  email: emailSchema,
  displayName: displayNameSchema,
  username: usernameSchema,
  password: passwordSchema,
  dateOfBirth: birthDateSchema,
  acceptTerms: z.literal(true, { error: 'Kullanım şartlarını kabul etmelisin.' }),
  locale: localeSchema.default('tr'),
  platform: platformSchema.default('web'),
  deviceName: z.string().max(64).optional(),
})
