export interface CircleOfSupportContext {
  supporters: Supporter[]
  systemSupporterRoles?: SupporterRole[]
  userSupporterRoles?: SupporterRole[]
}

export interface Supporter {
  id: number
  name: string
  phoneNumber?: string
  supporterRoles: SupporterRole[]
}

/** A way in which somebody helps. */
export interface SupporterRole {
  id: number
  title: string
}
