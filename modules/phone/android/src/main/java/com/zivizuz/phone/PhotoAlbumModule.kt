package com.zivizuz.phone

import android.content.ContentValues
import android.net.Uri
import android.provider.MediaStore.Images.Media
import expo.modules.kotlin.exception.Exceptions
import expo.modules.kotlin.modules.Module
import expo.modules.kotlin.modules.ModuleDefinition
import java.io.IOException

/** Puts pictures where the user's photos are. */
class PhotoAlbumModule : Module() {
  override fun definition() = ModuleDefinition {
    Name("PhotoAlbum")

    AsyncFunction("add") { uri: String, name: String ->
      val context = appContext.reactContext ?: throw Exceptions.ReactContextLost()
      val photos = context.contentResolver
      val description = ContentValues().apply {
        put(Media.DISPLAY_NAME, name)
        put(Media.MIME_TYPE, "image/png")
      }
      val photo = photos.insert(Media.EXTERNAL_CONTENT_URI, description) ?: throw IOException("The album takes no pictures")
      try {
        val picture = photos.openInputStream(Uri.parse(uri)) ?: throw IOException("No picture at $uri")
        val place = photos.openOutputStream(photo) ?: throw IOException("No room for $name")
        picture.use { from -> place.use { to -> from.copyTo(to) } }
      } catch (error: Exception) {
        photos.delete(photo, null, null)
        throw error
      }
      Unit
    }
  }
}
