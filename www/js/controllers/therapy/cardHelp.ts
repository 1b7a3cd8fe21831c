/*
 * Opens the help modals of the insurance form and picks the card picture they show. A number's
 * help first sets cardHelp, then opens a modal that has this controller as its view model, so
 * texts, picture and closing come from here. The plan is only read, to find pictures of its own.
 */
import GenderHelp from '../../../views/therapy/upgrade/genderHelp.modal.vue'
import CardNumberHelp from '../../../views/therapy/upgrade/insuranceCardHelp.modal.vue'
import { Environment } from '../../clientservices/core/environmentService.ts'
import { OverlayService } from '../../clientservices/shell/overlayService.ts'
import type { SponsorOrganization } from '../../clientservices/therapy/therapistSearchService.ts'
import { Controller } from '../../foundation/controller.ts'
import { service } from '../../foundation/reactive.ts'
import type { Template } from '../../router/screen.ts'

/** Cards have these in different places: where, is shown by a picture of the plan's own, or a usual one. */
const CARD_NUMBERS = {
  memberId: {
    modalId: 'MemberIDHelpModal',
    name: 'INSURANCE_MEMBER_ID',
    description: 'INSURANCE_POLICY_MEMBER_ID_NUMBER_HELP_DESCRIPTION',
    ownPicture: 'image1Url',
    usualPicture: 'img/insurance/insurance-card-member-id.png',
  },
  groupId: {
    modalId: 'GroupIDHelpModal',
    name: 'GROUP_NUMBER',
    description: 'INSURANCE_POLICY_GROUP_ID_NUMBER_HELP_DESCRIPTION',
    ownPicture: 'image2Url',
    usualPicture: 'img/insurance/insurance-card-group-id.png',
  },
} as const

/** Says what a health plan asks for, and where it stands on the card. */
export class CardHelp extends Controller {
  private readonly environment = service(Environment)
  private readonly overlays = service(OverlayService)
  /**
   * The object is kept, not the organization in it, so a plan picked later is seen without telling
   * this class.
   */
  private readonly plan: { readonly selectedOrganization: SponsorOrganization | undefined }
  /** What the open help is about. */
  cardHelp: (typeof CARD_NUMBERS)[keyof typeof CARD_NUMBERS] = CARD_NUMBERS.memberId
  /**
   * Id of the help opened last, which closeHelp needs to close the right modal.
   */
  private openHelp = ''

  constructor(plan: CardHelp['plan']) {
    super()
    this.plan = plan
  }

  showGenderHelpModal() {
    this.show('GenderHelpModal', GenderHelp, 'box')
  }

  showMemberIDHelpModal() {
    this.showNumber('memberId')
  }

  showGroupIDHelpModal() {
    this.showNumber('groupId')
  }

  get cardPicture() {
    const { ownPicture, usualPicture } = this.cardHelp
    // The plan's own picture is used only while online; offline, with no plan, or with no url for
    // this number, the usual one stands in.
    return (this.environment.isOnline() && this.plan.selectedOrganization?.[ownPicture]) || usualPicture
  }

  closeHelp() {
    this.overlays.closeModal(this.openHelp)
  }

  private showNumber(field: keyof typeof CARD_NUMBERS) {
    // Set before the modal opens, since its id and its content are both read from cardHelp.
    this.cardHelp = CARD_NUMBERS[field]
    this.show(this.cardHelp.modalId, CardNumberHelp, 'page')
  }

  private show(modalId: string, template: Template<CardHelp>, frame: 'page' | 'box') {
    this.openHelp = modalId
    void this.overlays.modal.open({ modalId, template, frame, vm: this })
  }
}
