/** Preset avatars have ids from "avatar-01" to "avatar-12". Old accounts may still carry a "male-" or "female-" one. */

const folder = '/static/images/avatars/'

export const defaultAvatar = '/static/images/default-avatar.png'

/** For buttons that open the people of one's groups. Nothing uses it yet. */
export const groupAvatarIcon = '/static/icons/group.svg'

const presetUrl = (id: string): string | undefined => {
  if (id.startsWith('avatar-')) return `${folder}${id}.png`
  if (id.startsWith('male-')) return `${folder}avatar-01.png`
  if (id.startsWith('female-')) return `${folder}avatar-02.png`
  return undefined
}

/** The picture of an avatar id, the default one for anything else. */
export const avatarUrl = (id: string): string => presetUrl(id) ?? defaultAvatar

/** The same for what the server sends, which may also be a finished address; that one stays as it is. */
export function avatarImagePath(value: string): string {
  const oldPicture = /\/avatars\/((?:fe)?male-[^/]*)\.svg$/.exec(value)?.[1]
  return presetUrl(oldPicture ?? value) ?? value
}

/** The id in a picture's address, "" when it isn't a preset's. */
export const avatarIdOf = (url: string): string => /\/avatars\/([^/]+)\.(?:png|svg)$/.exec(url)?.[1] ?? ''
