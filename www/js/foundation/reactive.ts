import { computed, reactive } from 'vue'

/** A plain class whose fields redraw the screens that read them. */
export abstract class Reactive {
  constructor() {
    // Answering the reactive object makes `this` reactive in every subclass from its first line on.
    return reactive(this) as this
  }

  /**
   * A field that is worked out from others, and again only after one of them has changed:
   *
   *     readonly openSteps = this.derived(() => this.steps.filter(({ isDone }) => !isDone))
   */
  protected derived<T>(workOut: () => T): T {
    // Reading the field of a reactive object gives the value inside.
    return computed(workOut) as T
  }
}

type ServiceClass<T extends Service> = new () => T

const services = new Map<unknown, Service>()

/** A shared object that owns a slice of the app's state. Found with `service(TheClass)`. */
export abstract class Service extends Reactive {
  constructor() {
    super()
    // Registered before the subclass sets its fields, so that two services may hold each other.
    services.set(new.target, this)
  }

  /** Once its fields are set, and those of all services that were made with it. */
  whenMade() {}
}

/** Made, and waiting for those that hold them. */
const complete: Service[] = []
let making = 0

/** The one object of a service's class, made on first use. Not to be called while modules load. */
export function service<T extends Service>(type: ServiceClass<T>): T {
  return (services.get(type) as T | undefined) ?? make(type)
}

function make<T extends Service>(type: ServiceClass<T>): T {
  making++
  try {
    const made = new type()
    complete.push(made)
    return made
  } finally {
    making--
    if (making === 0) for (const one of complete.splice(0)) one.whenMade()
  }
}

/** Those that have been made so far, the first one first. */
export function madeServices(): Service[] {
  return [...services.values()]
}

/** For tests: the next `service()` call makes every service anew. */
export function forgetServices() {
  services.clear()
}
