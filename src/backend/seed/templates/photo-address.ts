/** A template's photos are composed without their origin, which is known only once the backend listens. */
export function withPhotoFrom<Entity extends object>(origin: string, entity: Entity): Entity {
  const isPhoto = "url" in entity && typeof entity.url === "string" && entity.url.startsWith("/");
  return isPhoto ? { ...entity, url: origin + entity.url } : entity;
}
